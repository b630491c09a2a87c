import { StringUtils } from "@/base-ui/utils/string-utils";
import { CDSSAgent } from "@/outpatient/data/reference/cdss-agent";
import type { OutpatientInvoiceDetail } from "../../data/consultation-sheet";

const mostNames = 6;

/** Diagnoses that match the complaint. Empty without a complaint or if the service can't be reached. */
export async function suggestDiagnoses(sheet: OutpatientInvoiceDetail, isChinese: boolean): Promise<string[]> {
  const q = StringUtils.stringBr2N(sheet.medicalRecord?.chiefComplaint).trim();
  if (!q) return [];
  const query = { q, sex: sheet.patient?.sex || "男", age: sheet.patient?.age?.AgeToPoint ?? 0 };
  const reply = isChinese ? CDSSAgent.getChineseDiagnosis(query) : CDSSAgent.getDiagnosis(query);
  const names = (await reply.catchIgnore())?.list?.flatMap(({ diseaseName }) => diseaseName || []) ?? [];
  return [...new Set(names)].slice(0, mostNames);
}
