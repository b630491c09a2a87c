/*
 * Packs small archives, unpacks them through the file store into `/documents/build` and looks at
 * what is there. The store is wiped before each test, so what a test finds there isn't left from
 * an earlier one.
 */
import { strToU8, zipSync } from "fflate";
import { beforeEach, expect, test } from "vitest";
import { files } from "./files/files";
import { zip } from "./zip";

const unzip = async (archive: Uint8Array) => {
  await files.write("/temporary/build.zip", new Blob([archive as Uint8Array<ArrayBuffer>]));
  await zip.unzip!({ path: "/temporary/build.zip", target: "/documents/build" });
};
const text = async (path: string) => (await files.read(path)).text();

beforeEach(() => files.wipe());

// The second name climbs out from a subfolder: `/documents/build/inner/../../stolen` is
// `/documents/stolen`. The third does it with a backslash, which `unzip` turns into a slash before
// it checks the path.
test.each(["../stolen", "inner/../../stolen", "..\\stolen"])(
  "an entry that leaves its folder is refused: %s",
  async (name) => {
    // The valid "first.txt" comes before the bad entry, so a missing folder afterwards proves that
    // nothing was written.
    await expect(unzip(zipSync({ "first.txt": strToU8("1"), [name]: strToU8("2") }))).rejects.toThrow("路径无效");
    expect(await files.exists("/documents")).toBe(true);
    expect(await files.exists("/documents/build")).toBe(false);
    expect(await files.exists("/documents/stolen")).toBe(false);
  },
);

test("folders and files are unpacked with their names", async () => {
  await unzip(zipSync({ "图片/一.txt": strToU8("1"), "empty/": new Uint8Array() }));
  expect(await text("/documents/build/图片/一.txt")).toBe("1");
  expect(await files.exists("/documents/build/empty")).toBe(true);
});

test("names that an old packer wrote in GBK are decoded", async () => {
  // Given ready-made, because `zipSync` writes names in UTF-8.
  const archive =
    "UEsDBBQAAAAAAAAAIQC379yDAQAAAAEAAAALAAAAtKa3vS/Suy50eHQxUEsBAhQDFAAAAAAAAAAhALfv3IMBAAAAAQAAAAsAAAAAAAAA" +
    "AAAAAIABAAAAALSmt70v0rsudHh0UEsFBgAAAAABAAEAOQAAACoAAAAAAA==";
  // `atob` gives one character for each byte, and this turns them back into bytes.
  await unzip(Uint8Array.from(atob(archive), (character) => character.charCodeAt(0)));
  expect(await text("/documents/build/处方/一.txt")).toBe("1");
});
