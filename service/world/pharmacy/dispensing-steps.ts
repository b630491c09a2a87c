import { ChargeFormItemStatus, ChargeSourceFormType } from "../../../src/charge/data/charge-codes";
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

// The steps of a dispensing sheet besides handing out: checks, processing and delivery. Each has a status for every
// form and for the whole sheet.

/** The forms of the bill that contain goods of this sheet. */
export const formsOf = ({ sheet, items }: Dispensing): ChargeForm[] =>
  sheet.forms.filter(({ id }) => items.some(({ formId }) => formId === id));

const { westernPrescription, infusionPrescription, chinesePrescription, externalPrescription } = ChargeSourceFormType;
const prescriptions = [westernPrescription, infusionPrescription, chinesePrescription, externalPrescription];

/** Whether the patient has his money back for a service, so that it isn't wanted any more. */
const isPaidBack = ({ chargeFormItems }: ChargeForm): boolean =>
  chargeFormItems.every(({ status }) => status === ChargeFormItemStatus.refunded);

/** How the herbs of a form are to be processed, or were, according to the bill. */
export function processInfoOf({ sheet, pharmacy, processed }: Dispensing, form: ChargeForm): Json | undefined {
  if (!pharmacy) return undefined;
  const isOrdered = (fee: ChargeForm) =>
    fee.processInfo?.chargeFormId === form.id &&
    fee.chargeFormItems.some((line) => !isUncharged(line) && !isTakenBack(line)) &&
    (processed.has(form.id) || !isPaidBack(fee));
  return sheet.forms.find(isOrdered)?.processInfo;
}

export function formSteps(dispensing: Dispensing, form: ChargeForm) {
  const { audited, compounded, processed, pharmacy } = dispensing;
  const isOpen = isUnderWay(dispensing);
  // in some pharmacies a second person checks each prescription, and later the prepared medicine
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

/** The delivery address. Forms from outside pharmacies have their own. */
export function deliveryInfoOf(dispensing: Dispensing): Json | undefined {
  const { pharmacy, sheet, isSent } = dispensing;
  if (pharmacy) {
    const fee = sheet.forms.find(({ sourceFormType }) => sourceFormType === ChargeSourceFormType.delivery);
    return isSent || !fee || !isPaidBack(fee) ? sheet.choices.deliveryInfo : undefined;
  }
  return formsOf(dispensing).find(({ deliveryInfo }) => deliveryInfo)?.deliveryInfo;
}

/** Checks can be undone until the first medicine is handed out. */
export const canUndoChecks = ({ items }: Dispensing): boolean =>
  statusOf(items) === DispensingStatus.waiting && !items.some(({ handed }) => handed > 0);

const isUnderWay = ({ items }: Dispensing): boolean =>
  [DispensingStatus.waiting, DispensingStatus.dispensed].includes(statusOf(items));

const statusAfter = <T>(codes: { none: T; wait: T; finish: T }, isNeeded: boolean, isDone: boolean): T =>
  isNeeded ? (isDone ? codes.finish : codes.wait) : codes.none;

/** The status of a whole sheet: the earliest of its forms, without those that don't need the step. */
function slowest<T extends number>(statuses: readonly T[]): T {
  const needed = statuses.filter((status) => status > 0);
  return (needed.length > 0 ? Math.min(...needed) : 0) as T;
}
