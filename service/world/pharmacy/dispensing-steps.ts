import { ChargeSourceFormType } from "../../../src/charge/data/charge-codes";
import {
  AuditedStatus,
  CompoundedStatus,
  DeliveredStatus,
  DispensingStatus,
  ProcessedStatus,
} from "../../../src/pharmacy/data/pharmacy-codes";
import type { Json } from "../../http";
import { type ChargeForm, isTakenBack, isUncharged } from "../charge/charge-sheets";
import { statusOf } from "./dispensed-items";
import type { Dispensing } from "./dispensings";

// What a sheet goes through beside the handing over. Each step is told by form, and for the sheet as a whole.

/** The forms of the bill of which the pharmacy has something. */
export const formsOf = ({ sheet, items }: Dispensing): ChargeForm[] =>
  sheet.forms.filter(({ id }) => items.some(({ formId }) => formId === id));

const { westernPrescription, infusionPrescription, chinesePrescription, externalPrescription } = ChargeSourceFormType;
const prescriptions = [westernPrescription, infusionPrescription, chinesePrescription, externalPrescription];

/** How the bill says that a form's herbs are to be processed. */
export function processInfoOf({ sheet, pharmacy }: Dispensing, form: ChargeForm): Json | undefined {
  if (!pharmacy) return undefined;
  const isOrdered = ({ processInfo, chargeFormItems }: ChargeForm) =>
    processInfo?.chargeFormId === form.id && chargeFormItems.some((line) => !isUncharged(line) && !isTakenBack(line));
  return sheet.forms.find(isOrdered)?.processInfo;
}

export function formSteps(dispensing: Dispensing, form: ChargeForm) {
  const { audited, compounded, processed, pharmacy } = dispensing;
  const isOpen = isUnderWay(dispensing);
  // some pharmacies have a second pair of eyes check each prescription, and what was put together for it
  const isChecked =
    isOpen &&
    pharmacy?.externalPharmacyConfig.forceOpenAuditAndCompound === 1 &&
    prescriptions.includes(form.sourceFormType);
  const isProcessed = isOpen && !!processInfoOf(dispensing, form);
  return {
    auditedStatus: statusAfter(AuditedStatus, isChecked, audited.has(form.id)),
    compoundedStatus: statusAfter(CompoundedStatus, isChecked, compounded.has(form.id)),
    processedStatus: statusAfter(ProcessedStatus, isProcessed, processed.has(form.id)),
  };
}

export function stepsOf(dispensing: Dispensing) {
  const forms = formsOf(dispensing).map((form) => formSteps(dispensing, form));
  const isSent = isUnderWay(dispensing) && !!deliveryInfoOf(dispensing);
  return {
    auditedStatus: slowest(forms.map(({ auditedStatus }) => auditedStatus)),
    compoundedStatus: slowest(forms.map(({ compoundedStatus }) => compoundedStatus)),
    processedStatus: slowest(forms.map(({ processedStatus }) => processedStatus)),
    deliveredStatus: statusAfter(DeliveredStatus, isSent, dispensing.isSent),
  };
}

/** Where the patient wants it sent. What an outside pharmacy prepares has an address of its own. */
export function deliveryInfoOf(dispensing: Dispensing): Json | undefined {
  if (dispensing.pharmacy) return dispensing.sheet.choices.deliveryInfo;
  return formsOf(dispensing).find(({ deliveryInfo }) => deliveryInfo)?.deliveryInfo;
}

/** Checks can be taken back for as long as nothing has left the pharmacy. */
export const canUndoChecks = ({ items }: Dispensing): boolean =>
  statusOf(items) === DispensingStatus.waiting && !items.some(({ handed }) => handed > 0);

const isUnderWay = ({ items }: Dispensing): boolean =>
  [DispensingStatus.waiting, DispensingStatus.dispensed].includes(statusOf(items));

const statusAfter = <T>(codes: { none: T; wait: T; finish: T }, isNeeded: boolean, isDone: boolean): T =>
  isNeeded ? (isDone ? codes.finish : codes.wait) : codes.none;

/** Waiting, if any form waits; no step at all, if none has one. */
function slowest<T extends number>(statuses: readonly T[]): T {
  const needed = statuses.filter((status) => status > 0);
  return (needed.length > 0 ? Math.min(...needed) : 0) as T;
}
