import { showOptionsBottomSheet } from "../../sheet/options-sheet";
import { pxToDp } from "../../utils/ui-utils";

export interface SingleSelectionOptions<T> {
  list?: readonly T[] | undefined;
  /** the member of an entry to show; by default the entry itself */
  filed?: keyof T | undefined;
  /** the title of the sheet */
  title?: string | undefined;
  initIndex?: number | undefined;
  onSelected?: ((index: number) => void) | undefined;
}

export function entryText<T>(entry: T, filed: keyof T | undefined): string {
  return String((filed === undefined ? entry : entry[filed]) ?? "");
}

/**
 * Lets the user choose one of a few entries with a tap; `onSelected` gets it. The promise only tells that the sheet has
 * closed.
 */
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
