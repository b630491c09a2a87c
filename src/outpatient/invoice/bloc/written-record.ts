import { JsonMapper } from "@/common-base-module/json-mapper";
import { MedicalRecord } from "@/data/medical-record/medical-record";
import { DentistryMedicalRecordKey } from "../../data/outpatient-constants";

/** The fields that doctors write. The others identify the visit. */
const writtenFields = [
  ...(["chiefComplaint", "presentHistory", "pastHistory", "familyHistory", "allergicHistory"] as const),
  ...(["personalHistory", "birthHistory", "wearGlassesHistory", "obstetricalHistory"] as const),
  ...(["epidemiologicalHistory", "physicalExamination", "chineseExamination", "tongue", "pulse"] as const),
  ...(["oralExamination", "eyeExamination", "diagnosis", "syndromeTreatment", "syndrome", "therapy"] as const),
  ...(["chinesePrescription", "prognosis", "doctorAdvice"] as const),
  ...DentistryMedicalRecordKey,
] as const satisfies readonly (keyof MedicalRecord)[];

/** Fields that only apply to one visit, so they aren't copied to another. */
const ownFields = ["symptomTime", "attachments"] as const;

/** Some lists are stored as JSON texts. */
export const hasContent = (value: unknown): boolean =>
  Array.isArray(value) ? value.length > 0 : !!value && value !== "[]";

/** Whether anybody has begun to write the record. */
export const isWritten = (record: MedicalRecord | undefined): boolean =>
  !!record && [...ownFields, ...writtenFields].some((field) => hasContent(record[field]));

/** A text of all that is written, to compare records. */
export const writtenText = (record: MedicalRecord | undefined): string =>
  JSON.stringify([...ownFields, ...writtenFields].map((field) => (hasContent(record?.[field]) ? record![field] : "")));

/** The record as it was before anybody wrote in it. */
export function emptied(record = new MedicalRecord()): MedicalRecord {
  const copy = JsonMapper.copy(record);
  for (const field of [...ownFields, ...writtenFields]) delete copy[field];
  return copy;
}

/** What can be copied from an earlier record to the current visit. */
export function contentsOf(past: MedicalRecord): Partial<MedicalRecord> {
  const copy = JsonMapper.copy(past);
  // a section with nothing but teeth would wipe out what is written today
  for (const key of DentistryMedicalRecordKey) {
    if (!copy[key]?.some((row) => row?.value?.length)) delete copy[key];
  }
  return Object.fromEntries(
    writtenFields.filter((field) => hasContent(copy[field])).map((field) => [field, copy[field]]),
  );
}

/** Whether copying `contents` into the record would take away something else that is written there. */
export function replacesContents(record: MedicalRecord, contents: Partial<MedicalRecord>): boolean {
  const written = contentsOf(record);
  return Object.keys(contents).some((name) => {
    const field = name as keyof MedicalRecord;
    return hasContent(written[field]) && JSON.stringify(written[field]) !== JSON.stringify(contents[field]);
  });
}
