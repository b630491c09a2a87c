import { causeOf } from "@/base-business/error-text";
import { KIVError } from "@/common-base-module/errors";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { mergePresent } from "@/common-base-module/merge";
import { MedicalRecord } from "@/data/medical-record/medical-record";
import { KIVApiError } from "@/net/api-errors";
import { OutpatientDraftManager } from "../../data/consultation-drafts";
import type { OutpatientInvoiceDetail } from "../../data/consultation-sheet";
import { OutpatientAgent } from "../../data/outpatient-agent";
import { writtenOrders } from "./written-orders";
import { complete } from "./written-record";

/** A sheet can be on the service, on this device, or on both. */
export interface SheetVersions {
  stored?: OutpatientInvoiceDetail | undefined;
  draft?: OutpatientInvoiceDetail | undefined;
  /** The draft was one of a visit that has been taken back since: it is a new one now. */
  isWithdrawn?: boolean;
}

/** Whoever comes by a search or a scan doesn't know of the draft. With a draft the doctor can go on without the service. */
export async function loadVersions(outpatientId?: string, draftId?: string): Promise<SheetVersions> {
  const draft = await loadDraft(outpatientId, draftId);
  const id = outpatientId || draft?.id;
  if (!id) {
    if (draftId && !draft) throw new KIVError("这张草稿已不在本机");
    return { draft };
  }
  try {
    return { draft, stored: await loadStored(id) };
  } catch (error) {
    if (!draft) throw error;
    const isWithdrawn = isGone(error);
    if (isWithdrawn) makeNew(draft);
    return { draft, isWithdrawn };
  }
}

const isGone = (error: unknown): boolean => {
  const cause = causeOf(error);
  return cause instanceof KIVApiError && cause.code === 404;
};

/** What the doctor has written of a visit that was taken back, as a visit that nobody has registered. */
function makeNew(sheet: OutpatientInvoiceDetail): void {
  Object.assign(sheet, { id: undefined, patientOrderId: undefined });
  delete sheet.medicalRecord?.id;
}

/** Whether a visit was taken back while the doctor wrote. Then his sheet is a new one. */
export async function followWithdrawal(sheet: OutpatientInvoiceDetail): Promise<boolean> {
  if (!sheet.id || !sheet.isWaitVisit) return false;
  const isWithdrawn = await OutpatientAgent.getOutpatientInvoiceDetail(sheet.id).then(() => false, isGone);
  if (isWithdrawn) makeNew(sheet);
  return isWithdrawn;
}

/** The service tells from which draft a sheet has come, on whatever device that was. */
export async function loadStored(id: string): Promise<OutpatientInvoiceDetail> {
  const sheet = await OutpatientAgent.getOutpatientInvoiceDetail(id);
  sheet.draftId = undefined;
  return sheet;
}

async function loadDraft(outpatientId?: string, draftId?: string): Promise<OutpatientInvoiceDetail | undefined> {
  const drafts = OutpatientDraftManager.clinicInstance;
  const all = (await drafts.getAllDrafts().catchIgnore()) ?? [];
  // a scan also brings ids of drafts that another device had
  const listed =
    all.find((one) => !!draftId && one.draftId === draftId) ??
    all.find((one) => !!outpatientId && one.id === outpatientId);
  const wanted = listed?.draftId ?? draftId;
  if (!wanted) return undefined;
  // a file that was damaged while it was written: the list still has the sheet as it was before
  return (await drafts.loadOutpatientDraft(wanted).catchIgnore()) ?? (listed && JsonMapper.copy(listed));
}

/** The draft, with what others have settled since it was left. `ownsFee`: the doctor may set the registration fee. */
export function resumed(
  draft: OutpatientInvoiceDetail,
  stored: OutpatientInvoiceDetail | undefined,
  ownsFee: boolean,
): OutpatientInvoiceDetail {
  if (!stored) return draft;
  const { id, patientOrderId, currentTime, created, questionSheets, registrationFee, patient, medicalRecord } = stored;
  if (!ownsFee) draft.registrationFee = registrationFee;
  if (draft.patient && patient?.id === draft.patient.id) mergePresent(draft.patient, patient ?? {});
  // an assistant may have asked the patient meanwhile
  draft.medicalRecord ??= new MedicalRecord();
  if (medicalRecord) complete(draft.medicalRecord, medicalRecord);
  return Object.assign(draft, { id, patientOrderId, currentTime, created, questionSheets });
}

/** Nobody at the front desk has settled what the visit costs: the doctor began it, and names the patient himself. */
export function isWalkIn({ stored, draft }: SheetVersions, registrationSheetId: string | undefined): boolean {
  const sheet = stored ?? draft;
  if (registrationSheetId || sheet?.isOnline === 1 || sheet?.isWaitVisit === false) return false;
  return stored ? !stored.patient?.id : !draft?.patientOrderId;
}

/** Tells whether sheets differ in anything that is left out when the medical record alone is stored. */
export function besideRecord(sheet: OutpatientInvoiceDetail): string {
  const { patient, patientGuardian, psychotropicNarcoticEmployee, doctorId, departmentId, revisitStatus } = sheet;
  const { registrationFee, expectedTotalPrice } = sheet;
  return JSON.stringify([
    ...[patient?.id, patientGuardian, psychotropicNarcoticEmployee, doctorId, departmentId, revisitStatus],
    ...[registrationFee, expectedTotalPrice, writtenOrders(sheet)],
  ]);
}
