import { expect, test } from "vitest";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { OutpatientInvoiceDetail } from "../../data/consultation-sheet";
import { limitOfDays, OutpatientLimitType } from "../../data/outpatient-limit";
import { State } from "./invoice-state";

const stateOf = (sheet: object, members: Partial<State> = {}) =>
  Object.assign(new State(), { detailData: JsonMapper.deserialize(OutpatientInvoiceDetail, sheet) }, members);

test.each([
  ["血压80/120mmHg", true],
  ["血压120/80mmHg，心率72次/分", false],
  ["血压120/80mmHg，复测血压90/95mmHg", true],
  ["血压100/100mmHg", false],
  ["血压 80/120mmHg", false],
])("%s is implausible: %s", (physicalExamination, isImplausible) => {
  expect(stateOf({ medicalRecord: { physicalExamination } }).isSystolicLowerThanDiastolic()).toBe(isImplausible);
});

test("a finished sheet can be changed for as many days as the clinic allows, by the service's clock", () => {
  const visit = (days: number, currentTime: Date) => {
    const limit = limitOfDays(days);
    const sheet = { status: 1, diagnosedDate: new Date(2026, 2, 1, 23, 50), currentTime };
    return stateOf(sheet, { prescriptionUpdateLimit: limit, medicalRecordUpdateLimit: limit });
  };
  const dayAfter = new Date(2026, 2, 2, 0, 5);
  expect(visit(1, dayAfter)).toMatchObject({ disableAddPrescription: true, disableUpdateMedicalRecord: true });
  expect(visit(1, dayAfter).isItemCanEdit(0)).toBe(false);
  expect(visit(7, dayAfter).isItemCanEdit(0)).toBe(true);
  expect(visit(7, dayAfter).isItemCanEdit(1)).toBe(false);
  expect(visit(0, new Date(2030, 0)).disableAddPrescription).toBe(false);
  expect([limitOfDays(5), limitOfDays(365)]).toEqual([OutpatientLimitType.withTheLastSevenDays, 0]);
  expect(stateOf({}, { prescriptionUpdateLimit: OutpatientLimitType.withTheDay }).disableAddPrescription).toBe(false);
});
