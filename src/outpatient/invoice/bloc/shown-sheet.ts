import { PatientOrderLockType } from "@/base-business/online-message/patient-order-lock";
import { Patient } from "@/data/patient/patient";
import type { OutpatientInvoiceDetail } from "../../data/consultation-sheet";
import { OutpatientAgent } from "../../data/outpatient-agent";
import { identify } from "../../orders/sheet-orders";
import type { OpenVisit } from "./open-visit";
import { loadCategories } from "./regular-fee";
import { besideRecord, sharedParts } from "./sheet-versions";

/** Shows a sheet that was loaded or begun, in place of the former one. */
export function showSheet(visit: OpenVisit, sheet: OutpatientInvoiceDetail, isEditing = sheet.isWaitVisit): void {
  const { state, stored } = visit;
  identify(sheet);
  sheet.patient ??= new Patient();
  Object.assign(state, { detailData: sheet, isEditing, isMedicalChanged: false, showErrorHint: false });
  // both belong to the former orders
  Object.assign(state, { aiVerify: undefined, calculateFailed: undefined });
  state.stopLoading();
  if (sheet.revisitStatus) visit.setRevisitStatus(sheet.revisitStatus);
  visit.hasChanged = false;
  stored.besideRecord = besideRecord(sheet);
  stored.found = sharedParts(sheet);
  stored.opened(sheet);
  if (!isEditing) visit.releaseLocks();
  if (sheet.patientOrderId) void enter(visit, sheet.patientOrderId);
  if (sheet.isWaitVisit) void takePastHistory(visit);
  visit.suggestAgain();
  void loadCategories(visit);
  // in advance, so that the first editor opens at once
  if (isEditing) void visit.allowedAntibiotics();
}

/** Locks the sheet for other employees, and so shows in the queue that the visit has begun. */
export async function enter({ locks, state }: OpenVisit, patientOrderId: string): Promise<void> {
  await locks.follow(patientOrderId).catchIgnore();
  if (state.isEditing) await locks.take(PatientOrderLockType.outpatientSheet).catchIgnore();
}

/** The doctor is to know of allergies and lasting illnesses before prescribing. */
export async function takePastHistory(visit: OpenVisit): Promise<void> {
  const { patient } = visit.sheet;
  const isOpen = () => visit.sheet.patient === patient && visit.sheet.medicalRecord?.pastHistory == null;
  if (!patient?.id || !isOpen()) return;
  const pastHistory = await OutpatientAgent.getPastHistory(patient.id).catchIgnore();
  if (!pastHistory || !isOpen()) return;
  visit.medicalRecord.pastHistory = pastHistory;
  visit.update();
}
