/*
 * Defines one set of tests that each storage runs through `Files`, so that the storages behave
 * alike. The tests share one `Files` object and keep apart by using different paths.
 */
import { expect, test } from "vitest";
import { Files } from "./files";
import type { FileStorage } from "./storage";

/** Tests that every file storage must pass, also the one used in unit tests. */
export function testFiles(openStorage: () => FileStorage): void {
  const files = new Files(openStorage());
  const text = async (path: string) => (await files.read(path)).text();
  const file = (content: string) => new Blob([content]);

  test("of two quick writes to one path the last one stays, and a read between them finds the first", async () => {
    // Large, so that it is probably still running when the read and the second write are
    // requested. The result then depends on the storage keeping the order of the calls.
    const large = files.write("/documents/quick", file("1".repeat(2_000_000)));
    const between = text("/documents/quick");
    await Promise.all([large, files.write("/documents/quick", file("2"))]);
    expect((await between).length).toBe(2_000_000);
    expect(await text("/documents/quick")).toBe("2");
  });

  test("a directory is moved and removed with everything in it, and with nothing beside it", async () => {
    await files.write("/documents/tree/a/b.txt", file("b"));
    // "tree-2" begins with "tree", so it would be lost if paths were compared without the slash
    // after the directory's name.
    await files.write("/documents/tree-2/c.txt", file("c"));
    await files.createDirectory("/documents/tree/empty");

    await files.move("/documents/tree", "/documents/moved/here");
    expect(await files.exists("/documents/tree")).toBe(false);
    expect(await files.exists("/documents/moved/here/empty/")).toBe(true);
    expect(await text("/documents//moved/here/a/b.txt")).toBe("b");

    // This directory was never created by name: `move` made it as the parent of its target.
    await files.delete("/documents/moved");
    expect(await files.exists("/documents/moved/here/a/b.txt")).toBe(false);
    expect(await text("/documents/tree-2/c.txt")).toBe("c");
    await expect(files.delete("/documents/moved")).rejects.toThrow("文件不存在");
  });

  test("what can't be done whole isn't done at all", async () => {
    await files.write("/documents/plain", file("text"));
    // The first entry is set before the second one fails, so "half" is gone afterwards only if the
    // storage undoes the whole transaction.
    const refused = files.writeAll([
      ["/documents/half", file("half")],
      ["/documents/plain/below", file("a file is no directory")],
    ]);
    await expect(refused).rejects.toThrow("路径已被占用");
    expect(await files.exists("/documents/half")).toBe(false);
    await expect(files.write("/documents/../etc", file(""))).rejects.toThrow("路径无效");
    expect(await text("/documents/plain")).toBe("text");
  });
}
