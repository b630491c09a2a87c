/*
 * Checks the rules behind the registration sheet by plain calls, with nothing drawn: which fee
 * applies, which numbers can still be had, how a phrase joins a remark, and how times are told.
 * Each test hands over small literal objects and compares the answer, so no state passes from one
 * test to the next. The time tests build their line with JsonMapper, because the functions expect
 * a RegistrationFormItem.
 */
import { expect, test } from "vitest";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { availableOrderNos } from "../data/order-numbers";
import {
  DoctorShiftsType,
  RegistrationDiffForRevisitedType,
  RegistrationRevisitStatus,
} from "../data/registration-codes";
import { RegistrationFormItem } from "../data/registration-records";
import { regularFee } from "../data/sheet-fee";
import { movedTimeOf, timePeriodText } from "../data/time-texts";
import { withPhrase } from "./dentistry-remark-input-page";

const { feesUniform, feesDifferByVisit, shortRevisitsDifferent } = RegistrationDiffForRevisitedType;
const { first, again } = RegistrationRevisitStatus;

// Long ago matters under shortRevisitsDifferent alone: a return visit costs 20 if it is true and 5
// if it is false. Under feesDifferByVisit the return visit costs 5 although the last one was long
// ago.
test.each([
  // rule, kind of visit, whether the last visit was long ago, fee
  [feesUniform, again, false, 20],
  [feesDifferByVisit, first, true, 20],
  [feesDifferByVisit, again, true, 5],
  [shortRevisitsDifferent, again, true, 20],
  [shortRevisitsDifferent, again, false, 5],
  [shortRevisitsDifferent, first, false, 20],
])("fees by rule %s, visit %s, long ago %s: %s", (isDiffForRevisited, revisitStatus, isLongAgo, fee) => {
  const rule = { isDiffForRevisited, regUnitPrice: 20, revisitedRegUnitPrice: 5 };
  expect(regularFee(rule, revisitStatus, isLongAgo)).toBe(fee);
});

test("places that can be had, and how many are left of each kind", () => {
  const { forPatient, forMember } = DoctorShiftsType;
  // Number 3 runs from 08:30 to 08:39. The type is left out of the cell, not set to undefined,
  // when none is given.
  const cell = (orderNo: number, type?: DoctorShiftsType, available = 1) => ({
    orderNo,
    available,
    start: `08:${orderNo}0`,
    end: `08:${orderNo}9`,
    ...(type !== undefined && { type }),
  });
  const list = [cell(1), cell(2), cell(3, forPatient), cell(4, forMember), cell(5, undefined, 0)];
  const interval = { timeOfDay: "上午", start: "08:00", end: "12:00", list };
  const places = availableOrderNos(interval, { isAccuratePart: false, isSignInGetOrderNo: false });
  // Numbers 1 and 2 both have no type, so each tells that 2 are left; 3 and 4 are alone in their
  // kind. Number 5 has nothing available and is missing. The start is that of the whole interval.
  expect(places.map(({ orderNo, start, residueCount }) => [orderNo, start, residueCount])).toEqual([
    [1, "08:00", 2],
    [2, "08:00", 2],
    [3, "08:00", 1],
    [4, "08:00", 1],
  ]);
  const [accurate] = availableOrderNos(interval, { isAccuratePart: true, isSignInGetOrderNo: false });
  expect(accurate).toMatchObject({ start: "08:10", end: "08:19" });
  // numbers are given when signing in, so each kind has one next number
  const options = { isAccuratePart: false, isSignInGetOrderNo: true };
  // There is still one row for each free place, but all carry number 2 from
  // signInTimeFirstEnableUseOrderNo. Cells without a type come out as type 0.
  const later = availableOrderNos({ ...interval, signInTimeFirstEnableUseOrderNo: 2 }, options);
  expect(later.map(({ orderNo, type, residueCount }) => [orderNo, type, residueCount])).toEqual([
    [2, 0, 2],
    [2, 0, 2],
    [2, forPatient, 1],
    [2, forMember, 1],
  ]);
  // the number of the current registration counts as free
  const own = availableOrderNos(interval, { isAccuratePart: false, isSignInGetOrderNo: false, ownOrderNo: 5 });
  // Number 5 has available 0, so it is in the list only because it was passed as ownOrderNo.
  expect(own.at(-1)).toMatchObject({ orderNo: 5 });
});

test("a ready phrase joins a remark once, as far as there is room", () => {
  expect(withPhrase("", "复诊")).toBe("复诊");
  expect(withPhrase("复诊，老人", "复诊")).toBe("复诊，老人");
  expect(withPhrase("复诊", "老人")).toBe("复诊，老人");
  // The phrase has a comma of its own, so it must be found as a whole and not piece by piece.
  expect(withPhrase("复诊，老人，请照顾", "老人，请照顾")).toBe("复诊，老人，请照顾");
  const full = withPhrase("长".repeat(48), "复诊");
  // 48 characters, the comma and the phrase would make 51; the result is cut to 50, which leaves
  // half of the phrase.
  expect(full).toBe(`${"长".repeat(48)}，复`);
  // The cut phrase does not count as present, but there is no room left, so the remark stays as it
  // is.
  expect(withPhrase(full, "复诊")).toBe(full);
});

test("a whole part of the day goes by its name; a moved registration tells both times", () => {
  const line = (start: string, end: string, more = {}) =>
    JsonMapper.deserialize(RegistrationFormItem, { timeOfDay: "下午", reserveTime: { start, end }, ...more });
  expect(timePeriodText(line("12:00", "18:00"))).toBe("下午");
  expect(timePeriodText(line("14:00", "14:30"))).toBe("下午 14:00 ~ 14:30");
  expect(movedTimeOf(line("14:00", "14:30"))).toBeUndefined();
  const oldReserveInfo = { reserveDate: "2026-03-10", reserveStart: "09:00", reason: 4 };
  expect(movedTimeOf(line("14:00", "14:30", { reserveDate: "2026-03-11", oldReserveInfo }))).toEqual({
    reason: "延后就诊",
    tip: "预计就诊时间：2026-03-10 09:00\n实际就诊时间：2026-03-11 14:00",
  });
});
