/*
 * Runs the shared storage tests on the browser's database, and checks that a file outlives the
 * page that wrote it.
 */
import { expect, test } from "vitest";
import { testFiles } from "./cases";
import { IndexedDbStorage } from "./indexed-db";

testFiles(() => new IndexedDbStorage("test-files"));

test("files are found again after a reload", async () => {
  const page = document.body.appendChild(document.createElement("iframe"));
  const module = new URL("./files.ts", import.meta.url).href;
  const run = async (step: string) => {
    // Imported inside the frame, so that the reload discards this module with its memory and the
    // read must come from the database.
    const { files } = await (page.contentWindow as any).eval(`import("${module}")`);
    return step === "write"
      ? files.write("/documents/kept", new Blob(["kept"]))
      : (await files.read("/documents/kept")).text();
  };
  await run("write");
  await new Promise((loaded) => {
    page.onload = loaded;
    page.contentWindow!.location.reload();
  });
  expect(await run("read")).toBe("kept");
  page.remove();
});
