import { expect, test } from "vitest";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { MedicalRecord } from "@/data/medical-record/medical-record";
import { contentsOf, emptied, isWritten } from "./written-record";

test("an earlier record is copied without the patient and the visit", () => {
  const visit = { id: "1", doctorId: "lin", patientOrderId: "2", created: "2026-03-01T08:00:00Z" };
  const record = (contents: object) => JsonMapper.deserialize(MedicalRecord, { ...visit, ...contents });
  const teeth = { toothNos: [46] };
  const past = { chiefComplaint: "牙痛", pulse: "", treatmentPlans: [teeth], disposals: [{ ...teeth, value: "充填" }] };
  expect(contentsOf(record(past))).toEqual({ chiefComplaint: "牙痛", disposals: [{ ...teeth, value: "充填" }] });
  expect(emptied(record(past))).toEqual(record({}));
  expect([{}, { disposals: [] }, past].map((contents) => isWritten(record(contents)))).toEqual([false, false, true]);
});
