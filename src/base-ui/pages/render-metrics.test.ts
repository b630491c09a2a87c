/*
 * Runs KivStatManager against the host's files with a fake clock, one test for saving and one for
 * the work done at the start. The helpers read and write the same performance folder as the
 * manager, and settled lets its queued writes and its wait finish before anything is checked.
 */
import { resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { FileUtils } from "@/common-base-module/file-utils";
import { KivStatManager } from "./render-metrics";

const folder = async () => `${await FileUtils.getDocPath()}/performance`;
const read = async (name: string) => JSON.parse(await FileUtils.readAsString(`${await folder()}/${name}.dat`));
const write = async (name: string, content: unknown) =>
  FileUtils.writeAsString(`${await folder()}/${name}.dat`, JSON.stringify(content));
/**
 * Ten seconds is more than the three that the manager waits for each file it hands over.
 */
const settled = () => vi.advanceTimersByTimeAsync(10_000);

beforeEach(() => {
  resetHost();
  // Nine o'clock at +08:00 is 01:00 UTC, the time expected in the index.
  vi.useFakeTimers({ now: new Date("2024-05-06T09:00:00+08:00") });
});
afterEach(() => vi.useRealTimers());

test("a day's file holds every page of the run, and the index lists the day once", async () => {
  const manager = new KivStatManager();
  for (const title of ["首页", "门诊"])
    await manager.savePerformanceDetail({ title, value: 40, moduleName: "渲染耗时" });
  // savePerformanceDetail resolves once its write is queued, not when the file exists.
  await settled();

  const records = await read("2024-05-06");
  expect(records).toMatchObject([{ title: "首页", value: 40 }, { title: "门诊" }]);
  expect(new Set(records.map((record: { id: string }) => record.id)).size).toBe(2);
  expect(await read("index")).toMatchObject([{ date: "2024-05-06T01:00:00.000Z", isUpload: false }]);
});

test("at the start, files of earlier days are uploaded", async () => {
  const day = (date: string) => ({ date: `2024-05-${date}T01:00:00.000Z`, isUpload: false });
  // The 3rd is listed but gets no file, so its entry must stay as it is.
  await write("index", [day("03"), day("04"), day("06")]);
  await write("2024-05-04", [{ title: "首页" }]);
  await write("2024-05-06", [{ title: "首页" }]);
  // The files must exist by now, because the constructor queues the reading of the index.
  new KivStatManager();
  await settled();

  expect(await read("index")).toEqual([day("03"), { ...day("04"), isUpload: true }, day("06")]);
  expect(await FileUtils.fileExists(`${await folder()}/2024-05-04.dat`)).toBe(false);
  expect(await FileUtils.fileExists(`${await folder()}/2024-05-06.dat`)).toBe(true);
});
