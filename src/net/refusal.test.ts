import { expect, test } from "vitest";
import { KIVApiError, KIVNetworkError } from "./api-errors";
import { delivered, reached, removed } from "./refusal";

const answers = {
  yes: async () => "done",
  refusal: () => Promise.reject(new KIVApiError(409, "已退号", {}, "", "PUT")),
  breakdown: () => Promise.reject(new KIVApiError(500, "服务异常", {}, "", "PUT")),
  silence: () => Promise.reject(new KIVNetworkError("网络错误", undefined, "", "PUT")),
  nothing: async () => undefined,
};

test.each([
  // columns: the answer to the write, the answer to the look-up, what `delivered` ends in, what `reached` ends in
  ["silence", "yes", "done", "done"],
  ["silence", "nothing", "网络错误", "网络错误"],
  ["silence", "silence", "暂时无法确认", "暂时无法确认"],
  ["breakdown", "yes", "done", "done"],
  ["refusal", "yes", "已退号", "done"],
  ["refusal", "nothing", "已退号", "已退号"],
  ["refusal", "silence", "已退号", "已退号"],
] as const)("a write that meets %s, and then %s", async (write, lookUp, record, state) => {
  const outcomes = [delivered, reached].map((send) =>
    send<string>(answers[write] as () => Promise<string>, answers[lookUp]).catch(({ message }: Error) => message),
  );
  expect(await Promise.all(outcomes)).toEqual([expect.stringContaining(record), expect.stringContaining(state)]);
});

test.each([
  // columns: the answer to the deletion, the answer to reading the record afterwards, what comes of it
  ["silence", "refusal", true],
  ["refusal", "refusal", true],
  ["silence", "yes", "网络错误"],
  ["refusal", "yes", "已退号"],
  ["silence", "silence", "暂时无法确认"],
] as const)("a deletion that meets %s while reading meets %s", async (deletion, reading, outcome) => {
  const end = await removed(answers[deletion], answers[reading]).catch(({ message }: Error) => message);
  expect(end).toEqual(outcome === true ? true : expect.stringContaining(outcome));
});
