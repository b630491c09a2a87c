import { JsonMapper } from "@/common-base-module/json-mapper";
import { bothOnTopOf, isMixed, mergePresent, onTopOf, type Whole } from "@/common-base-module/merge";
import { MedicalRecord } from "@/data/medical-record/medical-record";
import { DentistryMedicalRecordItem } from "@/data/medical-record/record-parts";
import { OutpatientInvoiceDetail } from "../../data/consultation-sheet";
import { DentistryMedicalRecordKey } from "../../data/outpatient-constants";
import { mergeOrders } from "../../orders/merged-orders";
import { orderOf } from "../../orders/sheet-orders";
import { writtenOrders } from "../../orders/written-orders";
import { clearSheetExpected, isBilled } from "../../utils/expected-prices";
import { formsOf } from "../../utils/sheet-forms";
import { writeDiagnosis } from "./record-sections";
import { type ToothRow, teethOf } from "./shared-teeth";

/**
 * Brings a sheet on which the doctor has worked together with the one that the service has now. `found` is the sheet as
 * he found it, with what the program has filled in since: only what differs from it is his. All else follows the
 * service. `ownsFee`: the doctor may set the registration fee. Answers what he is to know of his orders.
 */
export function mergeSheet(
  sheet: OutpatientInvoiceDetail,
  stored: OutpatientInvoiceDetail,
  found: OutpatientInvoiceDetail,
  ownsFee: boolean,
): string[] {
  if (stored.isVisited) return mergeVisited(sheet, stored, found);
  // while the patient waits, the sheet is the doctor's. The front desk or an assistant only changes these parts
  const { id, patientOrderId, currentTime, created, revisitStatus, patient, registrationFee } = stored;
  Object.assign(sheet, { id, patientOrderId, currentTime, created }, writtenElsewhere(stored));
  if (sheet.patient && patient?.id === sheet.patient.id) mergePresent(sheet.patient, patient ?? {});
  if (sheet.revisitStatus === found.revisitStatus) Object.assign(sheet, { revisitStatus });
  // what the front desk has taken isn't due any more, whatever the doctor has agreed
  const isTaken = !registrationFee && !!found.registrationFee;
  const isOwnFee = ownsFee && !isTaken && sheet.registrationFee !== found.registrationFee;
  if (!isOwnFee && sheet.registrationFee !== registrationFee) {
    clearSheetExpected(sheet);
    Object.assign(sheet, { registrationFee });
  }
  const { pastHistory } = recordOf(sheet);
  sheet.medicalRecord = mergeRecords(recordOf(stored), recordOf(sheet), recordOf(found));
  // the service doesn't have what the program has filled in
  sheet.medicalRecord.pastHistory ??= pastHistory;
  return [];
}

/** The visit has ended, on this phone or another one, and the same doctor has gone on writing here. */
function mergeVisited(
  sheet: OutpatientInvoiceDetail,
  stored: OutpatientInvoiceDetail,
  found: OutpatientInvoiceDetail,
): string[] {
  const { orders, news } = mergeOrders(sheet, stored, found);
  const medicalRecord = mergeRecords(recordOf(stored), recordOf(sheet), recordOf(found));
  const merged = Object.assign(onTopOf(stored, sheet, found, wholes), orders, { medicalRecord });
  const { expectedTotalPrice: agreed } = merged;
  const { expectedTotalPrice, adjustmentFee } = stored;
  // once paid, a price for everything holds
  if (isBilled(stored)) Object.assign(merged, { expectedTotalPrice, adjustmentFee });
  if (isMixed(merged, [stored, sheet], bargainOf)) clearSheetExpected(merged);
  if (agreed != null && merged.expectedTotalPrice !== agreed) news.push("医嘱已变，整单议价未保留");
  Object.assign(sheet, merged);
  return news;
}

const wholes: Whole<OutpatientInvoiceDetail>[] = [
  { written: ["doctorId", "departmentId"] },
  { written: ["expectedTotalPrice"], others: ["adjustmentFee"] },
];

/** A price for everything, and all for which it was agreed on. */
const bargainOf = (sheet: OutpatientInvoiceDetail) => [
  sheet.expectedTotalPrice,
  formsOf(sheet).map((form) => [form.expectedTotalPrice, orderOf(form)]),
];

/** What a doctor has written since he `opened` a record, upon what was stored meanwhile. */
export function mergeRecords(stored: MedicalRecord, edited: MedicalRecord, opened: MedicalRecord): MedicalRecord {
  const merged = bothOnTopOf(stored, edited, opened);
  for (const field of DentistryMedicalRecordKey) {
    const rows = toothRowsOnTopOf(stored[field], edited[field], opened[field]);
    if (rows?.length) Object.assign(merged, { [field]: rows });
  }
  const { diagnosis } = merged;
  const written = (record: MedicalRecord) => [record.diagnosis, record.extendDiagnosisInfos];
  if (diagnosis && diagnosis !== opened.diagnosis && isMixed(merged, [stored, edited], written)) {
    // the list of single diagnoses follows the text, and has the codes from both
    merged.extendDiagnosisInfos = [stored, edited].flatMap(({ extendDiagnosisInfos = [] }) => extendDiagnosisInfos);
    writeDiagnosis(merged, diagnosis);
  }
  return merged;
}

/**
 * The rows of a section with teeth. Those of one place in all sections belong together, so each stays in its place. Answers
 * nothing if somebody has removed a row or changed its teeth.
 */
function toothRowsOnTopOf(stored: ToothRow[] = [], edited: ToothRow[] = [], opened: ToothRow[] = []) {
  const isUnmoved = (rows: ToothRow[]) =>
    opened.every((former, place) => rows[place] && teethOf(rows[place]) === teethOf(former));
  if (!isUnmoved(stored) || !isUnmoved(edited)) return undefined;
  const added = edited.slice(opened.length);
  const merged = stored.map((row, place) => {
    const former = opened[place];
    const own = former ? edited[place] : added.find((one) => teethOf(one) === teethOf(row));
    return own ? bothOnTopOf(row, own, former ?? new DentistryMedicalRecordItem()) : row;
  });
  const known = new Set(stored.slice(opened.length).map(teethOf));
  return [...merged, ...added.filter((row) => !known.has(teethOf(row)))];
}

/** Photos, chats and questionnaires are stored by pages of their own, which may be open on another phone. */
export const writtenElsewhere = (stored: OutpatientInvoiceDetail) => {
  const { prescriptionAttachments, consultationSheet, questionSheets } = stored;
  return { prescriptionAttachments, consultationSheet, questionSheets };
};

const recordOf = ({ medicalRecord = new MedicalRecord() }: OutpatientInvoiceDetail) => medicalRecord;

/** A sheet as it is now, to compare with later. */
export const asFound = (sheet: Partial<OutpatientInvoiceDetail> = {}): OutpatientInvoiceDetail =>
  JsonMapper.deserialize(OutpatientInvoiceDetail, JSON.parse(JSON.stringify(sheet)));

/** A text of everything that doctors write except the medical record, to find out whether anything else has changed. */
export function besideRecord(sheet: OutpatientInvoiceDetail): string {
  const { patient, patientGuardian, psychotropicNarcoticEmployee, doctorId, departmentId, revisitStatus } = sheet;
  const { registrationFee, expectedTotalPrice } = sheet;
  return JSON.stringify([
    ...[patient?.id, patientGuardian, psychotropicNarcoticEmployee, doctorId, departmentId, revisitStatus],
    ...[registrationFee, expectedTotalPrice, writtenOrders(sheet)],
  ]);
}
