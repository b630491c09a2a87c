import { KIVError } from "@/common-base-module/errors";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { isGone } from "@/net/refusal";
import { type DraftSheet, OutpatientDraftManager } from "../../data/consultation-drafts";
import type { OutpatientInvoiceDetail } from "../../data/consultation-sheet";
import { OutpatientAgent } from "../../data/outpatient-agent";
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

/** Whether the doctor began the visit himself, for a patient without registration. */
export function isWalkIn({ stored, draft }: SheetVersions, registrationSheetId: string | undefined): boolean {
  const sheet = stored ?? draft;
  if (registrationSheetId || sheet?.isOnline === 1 || sheet?.isWaitVisit === false) return false;
  return stored ? !stored.patient?.id : !draft?.patientOrderId;
}
