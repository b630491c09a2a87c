/*
 * Writes text to the browser's clipboard, and reports when the page or the browser doesn't allow
 * it.
 */
import type { HostModule } from "./module";
import { unavailable } from "./notices";

export const clipboard: HostModule = {
  async setText({ text }: { text: string }) {
    if (!navigator.clipboard) unavailable("此页面不是安全连接，无法使用剪贴板");
    await navigator.clipboard.writeText(text).catch(() => unavailable("浏览器拒绝写入剪贴板"));
  },
};
