/*
 * Checks how trial calculations behave when replies arrive late, out of order or not at all. The
 * service call is replaced by promises that the test settles by hand, and each reply carries its
 * own index as the fee, so the collected answers show which replies came through.
 */
import { afterEach, expect, test, vi } from "vitest";
import { Completer } from "@/common-base-module/async";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { ChargeAgent } from "../data/charge-agent";
import { ChargeCalculateRspData } from "../data/charge-calculation";
import { ChargeInvoiceDetailData } from "../data/charge-records";
import { TrialPrices } from "./trial-prices";

afterEach(() => vi.restoreAllMocks());

test("only the latest choice is answered, and a failed calculation ends nothing", async () => {
  // One entry for each request, in the order they were sent.
  const replies: Completer<ChargeCalculateRspData>[] = [];
  const calculate = vi.spyOn(ChargeAgent, "postChargeInvoiceCalculate").mockImplementation(() => {
    replies.push(new Completer());
    return replies.at(-1)!.promise;
  });
  const sheet = JsonMapper.deserialize(ChargeInvoiceDetailData, {
    memberId: "0",
    chargeForms: [{ chargeFormItems: [{}] }],
  });
  const prices = new TrialPrices(sheet);
  const answers: (number | undefined)[] = [];
  // An undefined entry in `answers` stands for a failed calculation.
  prices.answers.subscribe((answer) => answers.push(answer?.deliveryFee));
  const choose = (memberId: string) => prices.with((trial) => Object.assign(trial, { memberId }));
  const answer = (index: number) =>
    replies[index]!.resolve(Object.assign(new ChargeCalculateRspData(), { deliveryFee: index }));

  choose("1");
  choose("2");
  // Reply 1 belongs to the latest choice. Reply 0 comes after it and has to be dropped, since its
  // choice was replaced.
  answer(1);
  answer(0);
  await expect.poll(() => answers).toEqual([1]);
  choose("3");
  replies[2]!.reject(new Error("offline"));
  await expect.poll(() => answers).toEqual([1, undefined]);
  // The stream must have survived the failure, or this choice would get no answer.
  choose("4");
  answer(3);
  await expect.poll(() => answers).toEqual([1, undefined, 3]);
  // All four choices were sent, including the one whose reply was dropped, and each on a copy, as
  // the sheet still has its "0".
  expect(calculate.mock.calls.map(([{ memberId }]) => memberId)).toEqual(["1", "2", "3", "4"]);
  expect(sheet.memberId).toBe("0");
});
