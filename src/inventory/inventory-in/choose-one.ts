import { SingleSelectionDialog } from "@/base-ui/widgets/selection/single-selection-dialog";

/** One of a few named entries; nothing when the sheet is closed. */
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
