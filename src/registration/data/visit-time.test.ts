import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { partsToChoose, type VisitRules, visitTime } from "./visit-time";

beforeEach(() => void vi.useFakeTimers({ toFake: ["Date"], now: new Date(2026, 2, 10, 20, 20) }));
afterEach(() => void vi.useRealTimers());

const upgraded = { isReserved: true, isUpgraded: true, isFlexibleMode: false, isSignInGetOrderNo: false };
const early = [{ timeOfDay: "早班", start: "06:30", end: "09:00" }];

test.each<[string, Partial<VisitRules>, string | undefined, string | undefined]>([
  ["an appointment has no time before its part of the day is chosen", {}, undefined, undefined],
  ["then it has that part's", {}, "下午", "12:00-18:00"],
  ["or that of the clinic's own part", {}, "早班", "06:30-09:00"],
  ["who is here comes now", { isReserved: false }, undefined, "18:00-24:00"],
  ["by order numbers, an appointment begins with the present part", { isUpgraded: false }, undefined, "18:00-24:00"],
  ["and who is here has a number only", { isUpgraded: false, isReserved: false }, "上午", undefined],
  ["where any time can be booked, none is meant by a part", { isFlexibleMode: true }, "上午", undefined],
])("%s", (_, rules, timeOfDay, expected) => {
  const { reserveTime } = visitTime({ timeOfDay }, { ...upgraded, ...rules }, early);
  expect(reserveTime && `${reserveTime.start}-${reserveTime.end}`).toBe(expected);
});

test("a doctor's day offers its own parts once, and a day without a schedule the usual ones", () => {
  const day = [...early, { timeOfDay: "上午", start: "09:00", end: "10:00" }, { timeOfDay: "上午", start: "10:30" }];
  const texts = (parts: ReturnType<typeof partsToChoose>) => parts.map(({ timeOfDay }) => timeOfDay);
  expect(texts(partsToChoose(day))).toEqual(["早班", "上午"]);
  expect(texts(partsToChoose([]))).toEqual(["上午", "下午", "晚上"]);
});
