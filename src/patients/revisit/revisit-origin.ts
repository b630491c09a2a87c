/*
 * Looks up what a follow-up is about and turns it into a title, a line of text and a function that
 * opens it. A hospital stay goes before an outpatient visit if the record has both ids, and a
 * record with neither gives undefined without a request.
 */
import { StringUtils } from "@/base-ui/utils/string-utils";
import { HospitalAgent } from "@/data/hospital/hospital-agent";
import { diagnosisNames } from "@/data/medical-record/diagnosis-names";
import type { RevisitRecordDetail } from "@/data/revisit/revisit-records";
import { traceKinds } from "../history/trace-kinds";

/** The visit or the stay that a follow-up is about. */
export interface RevisitOrigin {
  title: string;
  content: string;
  open(): unknown;
}

/**
 * Drops a missing part together with its comma: no day and the text "好转" give "好转", and two
 * missing parts give an empty string.
 */
const lineOf = (day: Date | undefined, text: string | undefined) =>
  [day?.format("yyyy-MM-dd"), text].filter(Boolean).join("，");

export async function loadOrigin(record: RevisitRecordDetail): Promise<RevisitOrigin | undefined> {
  const { patientOrderId: id, outpatientSheetId: outpatientId } = record;
  if (id) {
    const { dischargeTime, dischargeReason } = await HospitalAgent.getHospitalizationInformation(id);
    const open = () => traceKinds.id.open({ id });
    return { title: "出院记录", content: lineOf(dischargeTime, dischargeReason), open };
  }
  if (!outpatientId) return undefined;
  const visit = await HospitalAgent.getOutpatientControllerInformation(outpatientId);
  // A visit without a medical record is read as an empty one, so the line may be left with just
  // the day.
  const { diagnosis, diagnosisInfos = [] } = visit?.medicalRecord ?? {};
  // dentists diagnose tooth by tooth
  const found = StringUtils.readable(diagnosis || diagnosisNames(diagnosisInfos));
  const open = () => traceKinds.outpatientId.open({ outpatientId });
  return { title: "门诊记录", content: lineOf(visit?.diagnosedDate, found), open };
}
