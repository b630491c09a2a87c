/*
 * Takes one SureRequest through a series of tries against a fake service that stores at most one
 * record. The tries build on each other, since both the request's open state and the stored record
 * carry over, so their order matters.
 */
import { expect, test, vi } from "vitest";
import { KIVApiError, KIVNetworkError } from "@/net/api-errors";
import { SureRequest } from "./sure-request";

// Lets the steps run without a real dialog.
vi.mock("./loading-dialog", () => import("@testing/unseen-loading-dialog"));

/** A service that can lose an answer, or the request itself. */
function service() {
  const records: string[] = [];
  let [isAway, isDeaf] = [false, false];
  const lost = () => new KIVNetworkError("网络错误", undefined, "", "");
  return {
    records,
    // Sets both flags; whatever isn't named works again.
    loses: (what: { request?: boolean; reply?: boolean }) => {
      [isDeaf, isAway] = [!!what.request, !!what.reply];
    },
    write: async () => {
      if (isDeaf) throw lost();
      if (records.length > 0) throw new KIVApiError(409, "已存在", {}, "", "POST");
      records.push("record");
      // Comes after the push: the record exists though the caller sees a failure.
      if (isAway) throw lost();
      return "record";
    },
    lookUp: async () => {
      if (isAway) throw lost();
      return records[0];
    },
  };
}

test("after a lost reply the record is looked up, and not sent again if it has arrived", async () => {
  const request = new SureRequest();
  const { records, loses, write, lookUp } = service();
  const save = () => request.once("正在保存", write, lookUp);

  loses({ request: true });
  await expect(save()).rejects.toThrow("网络错误");
  // The first try left the outcome open, so these begin with lookUp, whose failure stops them
  // before write.
  loses({ reply: true });
  await expect(save()).rejects.toThrow("无法确认");
  await expect(save()).rejects.toThrow("无法确认");
  loses({});
  expect(await save()).toBe("record");
  expect(records).toHaveLength(1);
  // A write without a record in its answer has succeeded too; lookUp supplies it.
  expect(await request.once("正在保存", async () => undefined, lookUp)).toBe("record");
  // a record that somebody else has made isn't the result of this try
  await expect(save()).rejects.toThrow("已存在");
});
