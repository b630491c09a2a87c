import { showOptionsBottomSheet } from "../../sheet/options-sheet";
import { pxToDp } from "../../utils/ui-utils";

export interface SingleSelectionOptions<T> {
  list?: readonly T[] | undefined;
  /** the member of an entry that is shown; without it the entry itself */
  filed?: keyof T | undefined;
  /** what is chosen */
  title?: string | undefined;
  initIndex?: number | undefined;
  onSelected?: ((index: number) => void) | undefined;
}

export function entryText<T>(entry: T, filed: keyof T | undefined): string {
  return String((filed === undefined ? entry : entry[filed]) ?? "");
}

/** Chooses one of a few entries at a tap. The promise only tells that the sheet has closed. */
export async function SingleSelectionDialog<T>(options: SingleSelectionOptions<T>): Promise<void> {
  const { list, filed, title = "", initIndex = -1, onSelected } = options;
  if (!list?.length) return;
  const chosen = await showOptionsBottomSheet({
    title: `选择${title}`,
    options: list.map((entry) => entryText(entry, filed)),
    initialSelectIndexes: [initIndex],
    height: pxToDp(375),
  });
  if (chosen) onSelected?.(chosen[0]!);
}
