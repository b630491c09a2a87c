import { KIVError } from "@/common-base-module/errors";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { OutpatientDraftManager } from "../../data/consultation-drafts";
import type { OutpatientInvoiceDetail } from "../../data/consultation-sheet";
import { OutpatientAgent } from "../../data/outpatient-agent";
import { formsOf, linesOfForm } from "../../utils/sheet-forms";

/** A sheet can be on the service, on this device, or on both. */
export interface SheetVersions {
  stored?: OutpatientInvoiceDetail | undefined;
  draft?: OutpatientInvoiceDetail | undefined;
}

/** Whoever comes by a search or a scan doesn't know of the draft. With a draft the doctor can go on without the service. */
export async function loadVersions(outpatientId?: string, draftId?: string): Promise<SheetVersions> {
  const draft = await loadDraft(outpatientId, draftId);
  const id = outpatientId || draft?.id;
  if (!id) {
    if (draftId && !draft) throw new KIVError("这张草稿已不在本机");
    return { draft };
  }
  const stored = loadStored(id);
  return { draft, stored: await (draft ? stored.catchIgnore() : stored) };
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
  const { id, patientOrderId, currentTime, created, questionSheets, registrationFee } = stored;
  if (!ownsFee) draft.registrationFee = registrationFee;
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
  const { patient, patientGuardian, doctorId, departmentId, revisitStatus, registrationFee, expectedTotalPrice } =
    sheet;
  const lines = formsOf(sheet).flatMap(linesOfForm);
  return JSON.stringify([
    ...[patient?.id, patientGuardian, doctorId, departmentId, revisitStatus, registrationFee, expectedTotalPrice],
    lines.map(({ goodsInfo, unit, unitCount }) => [goodsInfo?.id, unit, unitCount]),
  ]);
}
