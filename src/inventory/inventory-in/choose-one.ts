import { SingleSelectionDialog } from "@/base-ui/widgets/selection/single-selection-dialog";

/** Lets the user choose one of a few entries. Returns undefined if the sheet is closed. */
export async function chooseOne<T extends { name?: string | undefined }>(
  title: string,
  list: readonly T[],
  isCurrent: (entry: T) => boolean,
): Promise<T | undefined> {
  let chosen: T | undefined;
  const onSelected = (index: number) => {
    chosen = list[index];
  };
  await SingleSelectionDialog({ title, list, filed: "name", initIndex: list.findIndex(isCurrent), onSelected });
  return chosen;
}
