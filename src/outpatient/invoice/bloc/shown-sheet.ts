import { PatientOrderLockType } from "@/base-business/online-message/patient-order-lock";
import { showConfirmDialog } from "@/base-ui/dialog/confirm-dialog";
import { Toast } from "@/base-ui/toast/toast";
import { MedicalRecord } from "@/data/medical-record/medical-record";
import { Patient } from "@/data/patient/patient";
import { OutpatientDraftManager } from "../../data/consultation-drafts";
import type { OutpatientInvoiceDetail } from "../../data/consultation-sheet";
import { OutpatientAgent } from "../../data/outpatient-agent";
import { identify } from "../../orders/sheet-orders";
import type { OpenVisit } from "./open-visit";
import { loadCategories } from "./regular-fee";
import { besideRecord, mergeSheet } from "./sheet-merge";
import { writtenText } from "./written-record";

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
  stored.opened(sheet);
  if (!isEditing) visit.releaseLocks();
  if (sheet.patientOrderId) void enter(visit, sheet.patientOrderId);
  void takePastHistory(visit);
  visit.suggestAgain();
  void loadCategories(visit);
  // in advance, so that the first editor opens at once
  if (isEditing) void visit.allowedAntibiotics();
}

/**
 * Takes over what others have stored since the sheet was opened, or the doctor himself on another page or phone. What he
 * has written here stays.
 */
export function takeStored(visit: OpenVisit, stored: OutpatientInvoiceDetail): void {
  const { state, sheet } = visit;
  const wasVisited = visit.stored.found.isVisited;
  visit.stored.recognise(stored);
  const { found } = visit.stored;
  const isChanged = stored.isVisited && (!wasVisited || isWrittenUpon(stored, found));
  const toCheck = isChanged && "门诊单已在别处修改，请核对后提交";
  const news = state.isEditing ? mergeSheet(sheet, stored, found, state.ownsFee) : [];
  const isOwn = state.isEditing && isWrittenUpon(sheet, stored);
  // with his changes refused, or made elsewhere too, nothing is left to be saved
  if (!state.isEditing || ((isChanged || news.length > 0) && !isOwn)) {
    if (sheet.draftId) void OutpatientDraftManager.clinicInstance.removeDraft(sheet.draftId).catchIgnore();
    // who was changing a finished sheet goes on with it, and so does who has an editor open
    const goesOn = state.isEditing && (wasVisited || !visit.isOnTop);
    showSheet(visit, stored, goesOn);
    tellNews(news, goesOn && toCheck);
    visit.update();
    return;
  }
  visit.stored.opened(stored);
  if (!stored.medicalRecord?.pastHistory) noteFilled(visit, found.medicalRecord?.pastHistory);
  identify(sheet);
  if (sheet.revisitStatus) visit.setRevisitStatus(sheet.revisitStatus);
  if (isChanged) visit.hasChanged = true;
  tellNews(news, toCheck);
  visit.recheck();
  visit.update();
}

let lastRead: Promise<unknown> = Promise.resolve();

/** Tells what has become of the doctor's orders. He is to read in peace what gave way, one after the other. */
export function tellNews(ofOrders: string[], ofSheet?: string | false): void {
  const news = [...ofOrders, ofSheet].filter(Boolean).join("\n\n");
  if (ofOrders.length > 0)
    lastRead = lastRead.then(() => showConfirmDialog("请核对医嘱", news, "知道了", undefined, "left"));
  else if (news) void Toast.show(news, { warning: true });
}

/** Whether doctors have written in the sheet what isn't in the other one. */
export const isWrittenUpon = (sheet: OutpatientInvoiceDetail, other: OutpatientInvoiceDetail): boolean =>
  besideRecord(sheet) !== besideRecord(other) || writtenText(sheet.medicalRecord) !== writtenText(other.medicalRecord);

/** Locks the sheet for other employees, and so shows in the queue that the visit has begun. */
export async function enter({ locks, state }: OpenVisit, patientOrderId: string): Promise<void> {
  await locks.follow(patientOrderId).catchIgnore();
  if (state.isEditing) await locks.take(PatientOrderLockType.outpatientSheet).catchIgnore();
}

/** The doctor is to know of allergies and lasting illnesses before prescribing. */
export async function takePastHistory(visit: OpenVisit): Promise<void> {
  if (!visit.state.detailData?.isWaitVisit) return;
  const { patient } = visit.sheet;
  const isOpen = () => visit.sheet.patient === patient && visit.sheet.medicalRecord?.pastHistory == null;
  if (!patient?.id || !isOpen()) return;
  const pastHistory = await OutpatientAgent.getPastHistory(patient.id).catchIgnore();
  if (!pastHistory || !isOpen()) return;
  visit.medicalRecord.pastHistory = pastHistory;
  noteFilled(visit, pastHistory);
  visit.update();
}

/** Notes which past history the program has filled in from the patient's file: it isn't the doctor's, and goes with him. */
export function noteFilled({ sheet, stored: { found } }: OpenVisit, pastHistory: string | undefined): void {
  if (sheet.isWaitVisit)
    found.medicalRecord = Object.assign(found.medicalRecord ?? new MedicalRecord(), { pastHistory });
}
