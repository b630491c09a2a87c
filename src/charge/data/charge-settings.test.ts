/*
 * Checks the clinic's rules for changing prices, then the sums and choices for processing herbs.
 * The price cases pass a made-up employee and settings through four permission checks and compare
 * the four answers at once. The other tests call plain functions, except the last, which changes
 * one `ProcessInfo` step by step, so the order of its calls matters.
 */
import { describe, expect, test } from "vitest";
import {
  type Bargainer,
  canBargainItems,
  canBargainSheet,
  canDoctorBargain,
  canDoctorBargainRegistration,
} from "./bargaining";
import { BargainingBusinessKey, MatchType } from "./charge-codes";
import { ProcessInfo } from "./charge-settings";
import { bagsPerDose, chooseProcessType, totalBags } from "./process-rules";

describe("who may change prices", () => {
  // The doctor's switches are missing here on purpose: the first case shows that without settings
  // the cashier's two answers are false but the doctor's two are true.
  const allOn = { singleBargainSwitch: 1, bargainSwitch: 1 };
  const namedOnly = { ...allOn, assignEmployeeBargain: 1, doctorAssignEmployeeBargain: 1 };
  // The rule names "me", the employee of every case. With `MatchType.GOODS` the same id must not
  // count as a name.
  const naming = (businessKey: BargainingBusinessKey, type = MatchType.EMPLOYEE) => [
    { businessKey, productTypeMatches: [{ type, typeRefId: "me" }] },
  ];
  const { adjustEmployeeMatch, outpatientAdjustEmployeeMatch } = BargainingBusinessKey;

  // The four booleans stand in the order of the calls below, so a new check has to be added in
  // both places.
  test.each<[string, Bargainer, [item: boolean, sheet: boolean, doctor: boolean, registration: boolean]]>([
    ["nothing is settled", {}, [false, false, true, true]],
    ["all is allowed", { chargeConfig: allOn }, [true, true, true, true]],
    [
      "a manager finds the switches off",
      { isManager: true, chargeConfig: { bargainSwitch: 0, doctorBargainSwitch: 0, doctorRegisteredBargainSwitch: 0 } },
      [false, false, false, false],
    ],
    ["a manager needs no name", { isManager: true, chargeConfig: namedOnly }, [true, true, true, true]],
    ["nobody is named", { chargeConfig: namedOnly }, [false, false, false, false]],
    [
      "named for the cashier desk",
      { chargeConfig: namedOnly, bargainingRules: naming(adjustEmployeeMatch) },
      [true, true, false, false],
    ],
    [
      "named for the fee preview",
      { chargeConfig: namedOnly, bargainingRules: naming(outpatientAdjustEmployeeMatch) },
      [false, false, true, true],
    ],
    [
      "a goods of the same id",
      { chargeConfig: namedOnly, bargainingRules: naming(adjustEmployeeMatch, MatchType.GOODS) },
      [false, false, false, false],
    ],
  ])("%s", (_, situation, allowed) => {
    const who = { employeeId: "me", ...situation };
    expect([
      canBargainItems(who),
      canBargainSheet(who),
      canDoctorBargain(who),
      canDoctorBargainRegistration(who),
    ]).toEqual(allowed);
  });
});

// 1.5 × 3 is 4.5 and becomes 5 whole bags. 2.2 × 25 is slightly more than 55 in floating point, so
// simply rounding the raw product up would give 56.
test.each([
  [3, 7, 21],
  [1.5, 3, 5],
  [2.2, 25, 55],
])("%f bags for each of %i doses are %i", (perDose, doses, total) => {
  expect(totalBags(perDose, doses)).toBe(total);
});

// The result has one decimal: 10 / 3 gives 3.3 and 5 / 3 gives 1.7.
test.each([
  [7, 2, 3.5],
  [10, 3, 3.3],
  [5, 3, 1.7],
  [6, 3, 2],
])("%i bags for %i doses are %f for each", (total, doses, perDose) => {
  expect(bagsPerDose(total, doses)).toBe(perDose);
});

test("changing the type of processing also chooses its first sub-type", () => {
  const rules = [
    {
      type: 1,
      children: [
        { type: 1, subType: 11 },
        { type: 1, subType: 12 },
      ],
    },
    { type: 2 },
  ];
  // Starts with the second sub-type, so that choosing type 1 again would be noticed if it fell
  // back to 11.
  const info = Object.assign(new ProcessInfo(), { type: 1, subType: 12 });
  expect(chooseProcessType(info, 1, rules)).toBe(false);
  expect(info.subType).toBe(12);
  expect(chooseProcessType(info, 2, rules)).toBe(true);
  expect(info).toMatchObject({ type: 2, subType: undefined });
  // The earlier 12 isn't remembered: coming back from type 2 takes the first child, 11.
  chooseProcessType(info, 1, rules);
  expect(info.subType).toBe(11);
});
