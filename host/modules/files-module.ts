/*
 * Offers the stored files to the client as callable methods, turning text and bytes into blobs and
 * back. Paths go unchanged to `files`, which brings them into one form and refuses invalid ones.
 */
import { DOCUMENTS, files, TEMPORARY } from "./files/files";
import type { HostModule } from "./module";
import { network } from "./network";

interface Download {
  url: string;
  path: string;
  /** `total` is 0 while it is unknown */
  onProgress?: (received: number, total: number) => void;
}

export const filesModule: HostModule = {
  documentPath: () => DOCUMENTS,
  temporaryPath: () => TEMPORARY,

  async readText({ path, encoding = "utf-8" }: { path: string; encoding?: string }): Promise<string> {
    return new TextDecoder(encoding).decode(await (await files.read(path)).arrayBuffer());
  },

  writeText({ path, text, encoding = "utf-8" }: { path: string; text: string; encoding?: string }) {
    // A blob always encodes text as UTF-8, so another encoding can't be honoured: "utf8" and
    // "UTF-8" pass, "gbk" throws.
    if (!/^utf-?8$/i.test(encoding)) throw new Error(`不支持以该编码写入：${encoding}`);
    return files.write(path, new Blob([text]));
  },

  async readBytes({ path }: { path: string }): Promise<Uint8Array> {
    return new Uint8Array(await (await files.read(path)).arrayBuffer());
  },

  writeBytes: ({ path, bytes, type }: { path: string; bytes: Uint8Array<ArrayBuffer>; type?: string }) =>
    files.write(path, new Blob([bytes], { type })),

  exists: ({ path }: { path: string }) => files.exists(path),

  // Answers false instead of failing, for example when a file already has this path or that of a
  // parent.
  createDirectory: ({ path }: { path: string }) =>
    files.createDirectory(path).then(
      () => true,
      () => false,
    ),

  delete: ({ path }: { path: string }) => files.delete(path),
  move: ({ from, to }: { from: string; to: string }) => files.move(from, to),

  async download({ url, path, onProgress }: Download): Promise<string> {
    const reply = await network.fetch(new Request(url, { credentials: "omit" }));
    if (!reply.ok || !reply.body) throw new Error(`下载失败：${reply.status}`);
    // for a compressed reply, the header tells the compressed length
    const total = reply.headers.has("content-encoding") ? 0 : Number(reply.headers.get("content-length"));
    const parts: Uint8Array<ArrayBuffer>[] = [];
    let received = 0;
    const reader = reply.body.getReader();
    for (let part = await reader.read(); !part.done; part = await reader.read()) {
      parts.push(part.value);
      received += part.value.length;
      // Without a length header `total` is 0 too, since `Number(null)` is 0.
      onProgress?.(received, total);
    }
    // Written only after the last part has arrived, so a broken transfer rejects before this line
    // and leaves a file already at `path` as it was.
    await files.write(path, new Blob(parts, { type: reply.headers.get("content-type") ?? "" }));
    return path;
  },
};
