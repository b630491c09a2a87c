import type { ReactElement } from "react";
import { showConfirmDialog } from "@/base-ui/dialog/confirm-dialog";
import { LoadingDialog } from "@/base-ui/toast/loading-dialog";

/** Loads a record and shows what `draw` makes of it. Resolves when the dialog is closed. */
export async function showSummary<T>(load: Promise<T | undefined>, draw: (record: T) => ReactElement): Promise<void> {
  const loading = new LoadingDialog("正在加载...");
  loading.show(500);
  const record = await load.catchIgnore();
  if (!record) return loading.fail("加载失败");
  const { isLeft } = loading;
  await loading.hide();
  if (isLeft) return;
  await showConfirmDialog("", draw(record), "关闭");
}
