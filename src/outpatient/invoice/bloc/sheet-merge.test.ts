import { expect, test } from "vitest";
import { MedicalRecord } from "@/data/medical-record/medical-record";
import { writeDiagnosis } from "./record-sections";
import { mergeRecords } from "./sheet-merge";

test("a diagnosis that a doctor has completed on two phones counts once", () => {
  const [opened, stored, edited] = ["高血压病", "高血压病，失眠", "高血压病，感冒"].map((diagnosis) => {
    const record = new MedicalRecord();
    writeDiagnosis(record, diagnosis);
    return record;
  });
  const { extendDiagnosisInfos } = mergeRecords(stored!, edited!, opened!);
  const names = extendDiagnosisInfos!.flatMap(({ value }) => value!.map(({ name }) => name));
  expect(names).toEqual(["高血压病", "失眠", "感冒"]);
});
