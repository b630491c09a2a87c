/*
 * Finds diagnoses for the complaint and herbal prescriptions for the diagnoses that the doctor has
 * written. `suggestDiagnoses` asks the service; its result is later handed to
 * `suggestedPrescriptions`, which works without a request and can be repeated whenever the sheet
 * changes.
 */
import { StringUtils } from "@/base-ui/utils/string-utils";
import { CDSSAgent } from "@/outpatient/data/reference/cdss-agent";
import type { GetDiagnosisRspData, PrescriptionExam } from "@/outpatient/data/reference/cdss-records";
import type { OutpatientInvoiceDetail } from "../../data/consultation-sheet";
import { nameOf } from "../../orders/line-texts";
import { linesOfForm } from "../../utils/sheet-forms";

const mostDiagnoses = 6;

/** Diagnoses that match the complaint. Empty without a complaint or if the service can't be reached. */
export async function suggestDiagnoses(
  sheet: OutpatientInvoiceDetail,
  isChinese: boolean,
): Promise<GetDiagnosisRspData[]> {
  const q = StringUtils.readable(sheet.medicalRecord?.chiefComplaint).trim();
  if (!q) return [];
  // The service is asked even if the patient isn't filled in yet, with "男" and age 0 in place of
  // what is missing.
  const query = { q, sex: sheet.patient?.sex || "男", age: sheet.patient?.age?.AgeToPoint ?? 0 };
  const reply = isChinese ? CDSSAgent.getChineseDiagnosis(query) : CDSSAgent.getDiagnosis(query);
  const found = (await reply.catchIgnore())?.list?.filter(({ diseaseName }) => diseaseName) ?? [];
  // A Map keeps the place of the first entry of a name but the value of the last, so names stay
  // unique and in the service's order.
  return [...new Map(found.map((one) => [one.diseaseName, one])).values()].slice(0, mostDiagnoses);
}

/** The herbal prescriptions suggested for the diagnoses in the record, without those already on the sheet. */
export function suggestedPrescriptions(
  diagnoses: readonly GetDiagnosisRspData[],
  { medicalRecord, prescriptionChineseForms = [] }: OutpatientInvoiceDetail,
): PrescriptionExam[] {
  const written = medicalRecord?.diagnosisInfos.map(({ name }) => name) ?? [];
  const ordered = prescriptionChineseForms.map((form) => new Set(linesOfForm(form).map(nameOf)));
  // A suggestion counts as ordered if one single form has all its herbs; extra herbs in the form
  // don't matter. Herbs A and B spread over two forms are still suggested. `every` is true for an
  // empty list, but the filter below drops suggestions without herbs before it asks.
  const isOrdered = ({ prescriptionFormItems: herbs = [] }: PrescriptionExam) =>
    ordered.some((names) => herbs.every((herb) => names.has(nameOf(herb))));
  const suggested = diagnoses
    .filter(({ diseaseName }) => written.includes(diseaseName))
    .flatMap(({ prescriptionExam = [] }) => prescriptionExam)
    .filter((one) => one.symptomName && one.prescriptionFormItems?.length && !isOrdered(one));
  return [...new Map(suggested.map((one) => [one.symptomName, one])).values()];
}
