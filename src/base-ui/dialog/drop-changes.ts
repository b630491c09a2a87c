import { DialogIndex, showQueryDialog } from "./confirm-dialog";

/** Asks before what was entered here takes the place of what others have changed meanwhile. */
export async function mayOverwrite(record: string): Promise<boolean> {
  const answer = await showQueryDialog(`${record}已在别处修改`, "继续保存将覆盖别处的修改", "继续保存");
  return answer === DialogIndex.positive;
}

/** Asks before the version that others have made of a sheet takes the place of what was entered here. */
export async function mayDropChanges(): Promise<boolean> {
  const answer = await showQueryDialog("放弃未保存的修改？", "刷新后，你在这张单据上的修改将丢失", "刷新");
  return answer === DialogIndex.positive;
}
