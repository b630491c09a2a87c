import { notices } from "./notices";

export const fileName = (path: string) => path.slice(path.lastIndexOf("/") + 1);

/** Saves a file in the browser's downloads. */
export function saveFile(content: Blob, name: string): void {
  const link = document.createElement("a");
  link.href = URL.createObjectURL(content);
  link.download = name;
  link.click();
  // the browser reads the file later, so keep its address for a while
  setTimeout(() => URL.revokeObjectURL(link.href), 60_000);
  notices.add(`已保存到浏览器的下载目录：${name}`);
}
