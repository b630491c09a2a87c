/*
 * Checks how paths and web addresses are cut into names, and sends one file through writing,
 * reading and deletion on the host.
 */
import { expect, test } from "vitest";
import { File, FileUtils } from "./file-utils";

test.each([
  ["/documents/a.tar.gz", ".tar.gz", "a.tar.gz"],
  ["/v1.2/README", undefined, "README"],
  [".profile", undefined, ".profile"],
])("names the parts of %s", (path, extension, name) => {
  expect(FileUtils.getFileExt(path)).toBe(extension);
  expect(FileUtils.getFileNameAndExt(new File(path))).toBe(name);
});

test.each([
  ["https://files.example/a/photo.png?size=1/2#top", "photo.png"],
  ["https://files.example", ""],
])("takes the file name from %s", (url, name) => {
  // The query must go before the last slash is sought, or the name would start after the one in
  // "1/2".
  expect(FileUtils.fileNameFromURL(url)).toBe(name);
});

test("writes below missing folders and deletes whole trees", async () => {
  const plugins = await FileUtils.getPluginDir();
  const file = `${plugins}/velmor/2.9/index.js`;
  await FileUtils.writeAsString(file, "代码");
  expect(await FileUtils.readAsString(file)).toBe("代码");
  expect(await FileUtils.createDir(`${plugins}/velmor`)).toBe(true);

  // Deleting the plugin folder takes the file three levels down with it.
  await FileUtils.deleteFile(plugins);
  expect(await FileUtils.fileExists(file)).toBe(false);
  await expect(FileUtils.readAsString(file)).rejects.toThrow();
});
