/*
 * Checks which parts of a medical record can be copied, emptied or counted as written, and how a
 * typed diagnosis is split and matched with known codes.
 */
import { expect, test } from "vitest";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { diagnosesOf } from "@/data/medical-record/diagnosis-names";
import { MedicalRecord } from "@/data/medical-record/medical-record";
import { writeDiagnosis } from "./record-sections";
import { contentsOf, emptied, isWritten } from "./written-record";

test("an earlier record is copied without the patient and the visit", () => {
  const visit = { id: "1", doctorId: "lin", patientOrderId: "2", created: "2026-03-01T08:00:00Z" };
  const record = (contents: object) => JsonMapper.deserialize(MedicalRecord, { ...visit, ...contents });
  const teeth = { toothNos: [46] };
  // Only two fields survive copying: the pulse is empty, and the treatment plan names tooth 46 but
  // has no text.
  const past = { chiefComplaint: "牙痛", pulse: "", treatmentPlans: [teeth], disposals: [{ ...teeth, value: "充填" }] };
  expect(contentsOf(record(past))).toEqual({ chiefComplaint: "牙痛", disposals: [{ ...teeth, value: "充填" }] });
  // Emptying keeps what identifies the visit, so the result equals a record made from those fields
  // alone.
  expect(emptied(record(past))).toEqual(record({}));
  expect([{}, { disposals: [] }, past].map((contents) => isWritten(record(contents)))).toEqual([false, false, true]);
});

// In the first text the mark "、" stands both inside the known name and after it, so splitting at
// each one would break the name apart. Names that aren't known get an empty code.
test.each([
  ["因意外事故、拔牙或局部牙周病引起的牙缺失、龋病", ["K08.1", ""]],
  ["手足口病，发热", ["", ""]],
])("the diagnoses in %s are told apart", (text, codes) => {
  const missing = { name: "因意外事故、拔牙或局部牙周病引起的牙缺失", code: "K08.1", type: 0, hint: "" };
  expect(diagnosesOf(text, [missing]).map(({ code }) => code)).toEqual(codes);
});

// The dot in 38.5 must not be taken for a numbering mark, so two diagnoses are expected, not
// three.
test("numbered diagnoses stay as typed, and each is counted with the code that is known", () => {
  const known = { name: "感冒", code: "J00", type: 0, hint: "" };
  const record = JsonMapper.deserialize(MedicalRecord, { extendDiagnosisInfos: [{ value: [known] }] });
  writeDiagnosis(record, "1.感冒 2.发热38.5℃");
  expect(record.diagnosis).toBe("1.感冒 2.发热38.5℃");
  expect(record.diagnosisInfos).toEqual([known, { name: "发热38.5℃", code: "", type: 0, hint: "" }]);
});
