import { PatientListItemStatusTextStyle } from "@/views/patient/patient-status";
import type { OutpatientInvoiceDetail } from "../data/consultation-sheet";
import { OutpatientConsultationStatus, OutpatientInvoiceStatus } from "../data/outpatient-codes";
import { OutpatientListItem } from "../data/outpatient-replies";

const { draft, waitVisit, visited, Style4 } = PatientListItemStatusTextStyle;

function draftRow(sheet: OutpatientInvoiceDetail, stored: OutpatientListItem | undefined): OutpatientListItem {
  const { id, draftId, patient, created, medicalRecord, revisitStatus } = sheet;
  const { registration } = stored ?? {};
  const members = { id, draftId, patient, created, medicalRecord, revisitStatus, registration, statusName: "草稿" };
  return Object.assign(new OutpatientListItem(), members);
}

/**
 * Adds the drafts of this device to the list. They come first and replace the stored sheets, also after a visit has ended
 * on another phone: what is only in the draft isn't stored yet.
 */
export function withDrafts(
  sheets: readonly OutpatientListItem[],
  drafts: readonly OutpatientInvoiceDetail[],
): OutpatientListItem[] {
  const rows = drafts.map((draft) => draftRow(draft, draft.id ? sheets.find(({ id }) => id === draft.id) : undefined));
  const begun = new Set(rows.map(({ id }) => id));
  return [...rows, ...sheets.filter(({ id }) => !id || !begun.has(id))];
}

/**
 * For example "7号，过敏性鼻炎". Without a diagnosis, it tells whether it is a first visit. For a colleague's patient, it
 * includes the colleague's name.
 */
export function visitSummary(row: OutpatientListItem, employeeId?: string): string {
  const { registration, medicalRecord, revisitStatus, doctorId, doctorName } = row;
  const { diagnosis, showDentistryDiagnosisInfosText, syndrome, chiefComplaint } = medicalRecord ?? {};
  // entries can have teeth but no diagnosis
  const byTooth = showDentistryDiagnosisInfosText?.split(";").filter(Boolean).join(";");
  const findings = [diagnosis || byTooth, syndrome].filter(Boolean).join("，");
  const reason = findings || chiefComplaint || revisitStatusNames[revisitStatus!];
  const order = registration?.orderNo && `${registration.orderNo}号`;
  return [order, doctorId !== employeeId && doctorName, reason].filter(Boolean).join("，");
}

const revisitStatusNames: Record<number, string | undefined> = { 1: "初诊", 2: "复诊" };

export function statusStyleOf({ draftId, status, consultation }: OutpatientListItem): PatientListItemStatusTextStyle {
  if (draftId) return draft;
  if (!consultation) return status === OutpatientInvoiceStatus.visited ? visited : waitVisit;
  switch (consultation.status) {
    case OutpatientConsultationStatus.waiting:
      return Style4;
    case OutpatientConsultationStatus.consulting:
      return waitVisit;
    default:
      return visited;
  }
}
