/*
 * Checks how a past record becomes titled rows of plain text, both for a general visit and for a
 * dental one. Both records are built through the mapper, as the row builder relies on getters of
 * the class. One dental record serves both modes, so the differences come from the flag alone.
 */
import { expect, test } from "vitest";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { MedicalRecord } from "@/data/medical-record/medical-record";
import { pastRecordRows } from "./record-rows";

/**
 * Tooth 11 has no value, so no row may mention it.
 */
const record = JsonMapper.deserialize(MedicalRecord, {
  chiefComplaint: "右下后牙痛&gt;3天",
  diagnosis: "龋病",
  extendDiagnosisInfos: [{ toothNos: [46], value: [{ name: "深龋" }, { name: "牙髓炎" }] }, { toothNos: [11] }],
  disposals: [{ toothNos: [46], value: "开髓<br/>封药" }],
  doctorAdvice: "勿咬硬物<br>一周复诊",
});

test("a past record reads as it was written; a dentist's diagnoses stand behind their teeth", () => {
  const rows = (isDentistry: boolean) =>
    pastRecordRows(record, isDentistry).map(({ title, content }) => [title, content]);
  expect(rows(false)).toEqual([
    ["主诉", "右下后牙痛>3天"],
    ["诊断", "龋病"],
    ["处置", "开髓\n封药"],
    ["医嘱", "勿咬硬物\n一周复诊"],
  ]);
  // Two diagnoses on one tooth share a line.
  expect(rows(true)[1]).toEqual(["诊断", "深龋、牙髓炎"]);
  expect(pastRecordRows(record, true)[1]!.teeth).toEqual([{ toothNos: [46], text: "深龋、牙髓炎" }]);
});

test("what an eye doctor has found stands before the diagnosis", () => {
  const eyeExamination = { items: [{ name: "角膜", leftEyeValue: "水肿" }] };
  const eyes = JsonMapper.deserialize(MedicalRecord, {
    diagnosis: "角膜炎",
    wearGlassesHistory: "5年",
    eyeExamination,
  });
  expect(pastRecordRows(eyes, false).map(({ content }) => content)).toEqual(["角膜：左眼（OS）水肿", "5年", "角膜炎"]);
});
