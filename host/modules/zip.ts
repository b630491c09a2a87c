import { unzipSync } from "fflate";
import { files, normalizePath } from "./files/files";
import type { HostModule } from "./module";

export const zip: HostModule = {
  /** Unpacks all files or none. */
  async unzip({ path, target }: { path: string; target: string }) {
    const folder = normalizePath(target);
    const archive = new Uint8Array(await (await files.read(path)).arrayBuffer());
    const contents = Object.entries(unzipSync(archive)).map(([entry, bytes]): [string, Blob | "directory"] => {
      const name = decodeName(entry).replaceAll("\\", "/");
      const place = normalizePath(`${folder}/${name}`);
      return [place, name.endsWith("/") ? "directory" : new Blob([bytes as Uint8Array<ArrayBuffer>])];
    });
    await files.writeAll([[folder, "directory"], ...contents]);
  },
};

/** Old packers write names in UTF-8 or GBK without saying which. Such names arrive with one character for each byte. */
function decodeName(name: string): string {
  const bytes = Uint8Array.from(name, (character) => character.charCodeAt(0));
  if (/[^\0-\xff]/.test(name)) return name;
  for (const encoding of ["utf-8", "gbk"]) {
    try {
      return new TextDecoder(encoding, { fatal: true }).decode(bytes);
    } catch {
      // not this encoding, try the next one
    }
  }
  return name;
}
