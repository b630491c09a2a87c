import { causeOf } from "@/base-business/error-text";
import { KIVError } from "@/common-base-module/errors";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { mergePresent, onTopOf } from "@/common-base-module/merge";
import { MedicalRecord } from "@/data/medical-record/medical-record";
import { KIVApiError } from "@/net/api-errors";
import { type DraftSheet, OutpatientDraftManager, type SharedParts } from "../../data/consultation-drafts";
import { OutpatientInvoiceDetail } from "../../data/consultation-sheet";
import { OutpatientAgent } from "../../data/outpatient-agent";
import { writtenOrders } from "../../orders/written-orders";
import { clearSheetExpected } from "../../utils/expected-prices";
import { formsOf } from "../../utils/sheet-forms";
import { isWritten } from "./written-record";

/** The versions of a sheet: the service's, this device's draft, or both. */
export interface SheetVersions {
  stored?: OutpatientInvoiceDetail | undefined;
  draft?: DraftSheet | undefined;
  /** Whether the draft's visit has been withdrawn, so that the draft is a new sheet now. */
  isWithdrawn?: boolean;
}

/** Also finds a draft if only the sheet's id is known. With a draft, the doctor can go on without the service. */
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

/** Turns the sheet of a withdrawn visit into a new one without registration. */
function makeNew(sheet: OutpatientInvoiceDetail): void {
  Object.assign(sheet, { id: undefined, patientOrderId: undefined });
  delete sheet.medicalRecord?.id;
}

/** Whether the visit was withdrawn while the doctor was writing. If so, the sheet becomes a new one. */
export async function followWithdrawal(sheet: OutpatientInvoiceDetail): Promise<boolean> {
  if (!sheet.id || !sheet.isWaitVisit) return false;
  const isWithdrawn = await OutpatientAgent.getOutpatientInvoiceDetail(sheet.id).then(() => false, isGone);
  if (isWithdrawn) makeNew(sheet);
  return isWithdrawn;
}

/** Deletes a visit that was begun and left, unless somebody has gone on with it on another device. */
export async function deleteIfEmpty(id: string): Promise<void> {
  const sheet = await loadStored(id);
  const isEmpty = !sheet.patient?.name && !isWritten(sheet.medicalRecord) && formsOf(sheet).length === 0;
  if (sheet.isWaitVisit && isEmpty) await OutpatientAgent.deleteOnlineDraft(id, 0);
}

/** Loads a sheet without its `draftId`, which may belong to a draft on another device. */
export async function loadStored(id: string): Promise<OutpatientInvoiceDetail> {
  const sheet = await OutpatientAgent.getOutpatientInvoiceDetail(id);
  sheet.draftId = undefined;
  return sheet;
}

async function loadDraft(outpatientId?: string, draftId?: string): Promise<DraftSheet | undefined> {
  const drafts = OutpatientDraftManager.clinicInstance;
  const all = (await drafts.getAllDrafts().catchIgnore()) ?? [];
  // a scanned `draftId` may belong to another device, so look for the sheet's id too
  const listed =
    all.find((one) => !!draftId && one.draftId === draftId) ??
    all.find((one) => !!outpatientId && one.id === outpatientId);
  const wanted = listed?.draftId ?? draftId;
  if (!wanted) return undefined;
  // if the file is damaged, the list still has the former version
  return (await drafts.loadOutpatientDraft(wanted).catchIgnore()) ?? (listed && JsonMapper.copy(listed));
}

/** The draft, with what others have settled since it was left. `ownsFee`: the doctor may set the registration fee. */
export function resumed(
  { found, ...members }: DraftSheet,
  stored: OutpatientInvoiceDetail | undefined,
  ownsFee: boolean,
): OutpatientInvoiceDetail {
  const draft = Object.assign(new OutpatientInvoiceDetail(), members);
  if (!stored) return draft;
  const { id, patientOrderId, currentTime, created, registrationFee } = stored;
  if (!ownsFee) draft.registrationFee = registrationFee;
  takeChanges(draft, stored, found);
  return Object.assign(draft, { id, patientOrderId, currentTime, created });
}

export const sharedParts = ({
  registrationFee,
  revisitStatus,
  medicalRecord = new MedicalRecord(),
}: SharedParts): SharedParts => ({
  registrationFee,
  revisitStatus,
  medicalRecord: JsonMapper.copy(medicalRecord),
});

/** Takes over what the front desk or an assistant has changed since the doctor `found` the sheet. His changes stay. */
export function takeChanges(
  sheet: OutpatientInvoiceDetail,
  stored: OutpatientInvoiceDetail,
  found: SharedParts = {},
): void {
  const { registrationFee, revisitStatus, patient, questionSheets } = stored;
  if (sheet.patient && patient?.id === sheet.patient.id) mergePresent(sheet.patient, patient ?? {});
  // the service has each of them as soon as it is filled in
  Object.assign(sheet, { questionSheets });
  if (sheet.registrationFee === found.registrationFee && registrationFee !== found.registrationFee) {
    clearSheetExpected(sheet);
    Object.assign(sheet, { registrationFee });
  }
  if (sheet.revisitStatus === found.revisitStatus) Object.assign(sheet, { revisitStatus });
  const recordOf = ({ medicalRecord = new MedicalRecord() }: SharedParts) => medicalRecord;
  sheet.medicalRecord = onTopOf(recordOf(stored), recordOf(sheet), recordOf(found));
}

/** Whether the doctor began the visit himself, for a patient without registration. */
export function isWalkIn({ stored, draft }: SheetVersions, registrationSheetId: string | undefined): boolean {
  const sheet = stored ?? draft;
  if (registrationSheetId || sheet?.isOnline === 1 || sheet?.isWaitVisit === false) return false;
  return stored ? !stored.patient?.id : !draft?.patientOrderId;
}

/** A text of everything except the medical record, to find out whether anything else has changed. */
export function besideRecord(sheet: OutpatientInvoiceDetail): string {
  const { patient, patientGuardian, psychotropicNarcoticEmployee, doctorId, departmentId, revisitStatus } = sheet;
  const { registrationFee, expectedTotalPrice } = sheet;
  return JSON.stringify([
    ...[patient?.id, patientGuardian, psychotropicNarcoticEmployee, doctorId, departmentId, revisitStatus],
    ...[registrationFee, expectedTotalPrice, writtenOrders(sheet)],
  ]);
}
