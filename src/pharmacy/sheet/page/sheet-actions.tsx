/*
 * Derives from a sheet's state what can be done with it: the menu, the main and second button, and
 * the checks with their undo. The functions have no side effects; an action names a method of the
 * bloc, and whoever draws the button calls it. The status of the sheet decides first, then pending
 * checks, processing and delivery refine the choice.
 */
import { MenuItem } from "@/base-ui/menu/pop-menu";
import { AssetImageView } from "@/base-ui/views/asset-image";
import { Sizes } from "@/theme/sizes";
import { AuditedStatus, CompoundedStatus, DispensingStatus, ProcessedStatus } from "../../data/pharmacy-codes";
import { partsOf } from "../bloc/dispensing-choice";
import type { DrugInvoicePageBloc, State } from "../bloc/drug-invoice-page-bloc";

// The actions that are possible with a sheet in its current state.

export enum PharmacyMenuItemValue {
  refund = 1,
}

/** The menu of a partly dispensed sheet, where medicines can be returned before the rest is handed out. */
export function _createMenuItemsList(state: State): MenuItem<PharmacyMenuItemValue>[] {
  if (!state.isPartDispensing) return [];
  const icon = <AssetImageView name="pharmacy_trash" style={{ width: Sizes.dp22, height: Sizes.dp22 }} />;
  return [new MenuItem({ value: PharmacyMenuItemValue.refund, icon, text: "退药" })];
}

/**
 * The names of those bloc members that can be called without arguments. A view can thus call
 * bloc[request]() directly, and a method that is renamed or starts to require an argument is
 * reported by the type checker.
 */
type Request = {
  [Name in keyof DrugInvoicePageBloc]: DrugInvoicePageBloc[Name] extends () => void ? Name : never;
}[keyof DrugInvoicePageBloc];

export interface SheetAction {
  text: string;
  danger?: boolean;
  request: Request;
}

const audit: SheetAction = { text: "审方", request: "requestUpdatePrescriptionStatus" };
const compound: SheetAction = { text: "调配", request: "requestUpdatePrescriptionCompoundStatus" };
const dispense: SheetAction = { text: "发药", request: "requestDispensingMedicine" };
const process: SheetAction = { text: "加工", request: "requestUpdateProcessStatus" };
const send: SheetAction = { text: "发货", request: "requestUpdateDeliveryStatus" };
const refund: SheetAction = { text: "退药", danger: true, request: "requestRefundMedicine" };
const dispenseAgain: SheetAction = { text: "重新发药", request: "requestReDispensing" };

/** The main action, and another one beside it. */
export function actionsOf(state: State): { main?: SheetAction | undefined; second?: SheetAction | undefined } {
  const { invoiceDetail: sheet, disableDispensing } = state;
  // Without a sheet, or with dispensing disabled, there is no button at all, not even for a
  // return.
  if (!sheet || disableDispensing) return {};
  const needsProcessing = sheet.dispensingForms?.some(
    ({ processedStatus }) => processedStatus === ProcessedStatus.wait,
  );
  switch (sheet.status) {
    case DispensingStatus.waiting:
      // As long as checkHint is set, 发药 isn't offered: 审方 comes first if the audit is waiting,
      // otherwise 调配.
      if (state.checkHint) return { main: sheet.auditedStatus === AuditedStatus.wait ? audit : compound };
      return { main: dispense, second: needsProcessing ? process : undefined };
    case DispensingStatus.dispensed:
      // Processing goes before delivery: a sheet that waits for both offers 加工, and 发货 follows
      // once no form waits for processing. 退药 stays available beside either, or alone.
      return { main: needsProcessing ? process : sheet.waitingDelivery ? send : undefined, second: refund };
    case DispensingStatus.unDispensed:
      return { main: canGoOutAgain(state) ? dispenseAgain : undefined };
    default:
      return {};
  }
}

export function hasActions(state: State): boolean {
  const { main, second } = actionsOf(state);
  // Both have to be asked, because a dispensed sheet may have a second action without a main one.
  return !!main || !!second;
}

/** Whether returned medicines can be handed out again, because they aren't refunded yet. */
function canGoOutAgain({ invoiceDetail: sheet }: State): boolean {
  const items = sheet?.dispensingForms?.flatMap((form) => form.dispensingFormItems ?? []) ?? [];
  // Packages are broken down into their parts, so one part that can be dispensed again is enough.
  // A missing value counts as 0, which means no.
  return items.flatMap(partsOf).some(({ supportReDispense = 0 }) => supportReDispense > 0);
}

/** The checks of a sheet. They can be undone until something is handed out. */
export function checksOf(state: State): { title: string; isDone: boolean; undo?: Request | undefined }[] {
  const { invoiceDetail: sheet } = state;
  const { auditedStatus, compoundedStatus, pharmacyNo, isWaiting } = sheet ?? {};
  // A sheet without an audit status has no checks to show, even if the pharmacy has them switched
  // on.
  if (!auditedStatus || !state.forceOpenAuditAndCompound(pharmacyNo)) return [];
  const isCompounded = compoundedStatus === CompoundedStatus.finish;
  const isAudited = auditedStatus === AuditedStatus.finish;
  const canUndo = isWaiting && !state.isPartDispensing;
  // The checks are undone in reverse order. If both are done, just 调配 can be undone; after that,
  // 审方 gets its undo.
  return [
    {
      title: "审方",
      isDone: isAudited,
      undo: canUndo && isAudited && !isCompounded ? "requestCancelAuditDispense" : undefined,
    },
    {
      title: "调配",
      isDone: isCompounded,
      undo: canUndo && isCompounded ? "requestCancelCompoundDispense" : undefined,
    },
  ];
}
