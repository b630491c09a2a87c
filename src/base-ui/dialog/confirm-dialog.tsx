import type { ReactNode } from "react";
import { DialogBuilder, type DialogShowOptions } from "./dialog-builder";
import type { DialogIndex } from "./dialog-buttons";

export { DialogIndex } from "./dialog-buttons";

type Alignment = DialogBuilder["alignment"];
type MaskColor = DialogShowOptions["dialogMaskBg"];

/** Shows a message. The promise resolves when the dialog is closed, in whatever way. */
export async function showConfirmDialog(
  title: string,
  content?: ReactNode,
  positive = "确认",
  routeName?: string,
  alignment: Alignment = "center",
  dialogMaskBg?: MaskColor,
  contentPadding?: DialogShowOptions["contentPadding"],
  titleToContentSpace?: number,
  titleLineHeight?: number,
): Promise<void> {
  const dialog = Object.assign(new DialogBuilder(), { title, content, positive, routerName: routeName, alignment });
  await dialog.show({ dialogMaskBg, contentPadding, titleToContentSpace, titleLineHeight });
}

/** Asks a question. Only `DialogIndex.positive` means yes; going back answers undefined. */
export function showQueryDialog(
  title: string,
  content?: ReactNode,
  positive = "确认",
  negative = "取消",
  alignment: Alignment = "center",
  dialogMaskBg?: MaskColor,
): Promise<DialogIndex | undefined> {
  return Object.assign(new DialogBuilder(), { title, content, positive, negative, alignment }).show({ dialogMaskBg });
}
