import { files, isStoredPath } from "./files/files";
import type { HostModule } from "./module";
import { network } from "./network";
import { fileName, saveFile } from "./save-file";

export const gallery: HostModule = {
  /** Takes pictures and videos. Browsers have no album, so the file goes to the downloads. */
  async saveImage({ path }: { path: string }): Promise<boolean> {
    saveFile(await (isStoredPath(path) ? files.read(path) : load(path)), fileName(path.replace(/[?#].*$/, "")));
    return true;
  },
};

async function load(address: string): Promise<Blob> {
  const reply = await network.fetch(new Request(new URL(address, document.baseURI), { credentials: "omit" }));
  if (!reply.ok) throw new Error(`图片下载失败：${reply.status}`);
  return reply.blob();
}
