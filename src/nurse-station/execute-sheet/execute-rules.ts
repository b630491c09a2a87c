import { ChargeFormItemStatus, ChargeSourceFormType, ExecuteInfusionSkinTestStatus } from "@/charge/data/charge-codes";
import type { ChargeFormItem } from "@/charge/data/charge-form-item";
import { needsExecution } from "@/charge/data/charge-rules";

const { infusionPrescription, westernPrescription } = ChargeSourceFormType;

/** How often the patient gets it in all. Of a medicine, the number of boxes doesn't tell. */
export function totalCount({ usageInfo, sourceFormType__, unitCount }: ChargeFormItem): number {
  const isMedicine = sourceFormType__ === infusionPrescription || sourceFormType__ === westernPrescription;
  return usageInfo?.executedTotalCount ?? (isMedicine ? 0 : (unitCount ?? 0));
}

export const remainingCount = (item: ChargeFormItem): number =>
  Math.round(totalCount(item) - (item.executedUnitCount ?? 0));

/** How often it is usually done at one time: once, or once at each point. */
export function defaultCount(item: ChargeFormItem): number {
  const points = item.acupoints ?? [];
  const atOnce = points.reduce((sum, { position }) => sum + (position === "双" ? 2 : 1), 0) || 1;
  return Math.min(remainingCount(item), atOnce);
}

/** The item itself; of a package, those of its parts that a nurse carries out. */
export const executableParts = (item: ChargeFormItem): ChargeFormItem[] =>
  (item.isPackage ? (item.composeChildren ?? []) : [item]).filter(needsExecution);

export const openParts = (item: ChargeFormItem): ChargeFormItem[] =>
  executableParts(item).filter((part) => part.drugsCanExecutive && remainingCount(part) > 0);

export function canExecute(item: ChargeFormItem, onlyExecuteAfterPaid = false): boolean {
  const isPaid = (item.status ?? ChargeFormItemStatus.unCharged) !== ChargeFormItemStatus.unCharged;
  return (isPaid || !onlyExecuteAfterPaid) && openParts(item).length > 0;
}

export const needsSkinTest = ({ ast, astResult, status }: ChargeFormItem): boolean =>
  !!astResult || (ast === ExecuteInfusionSkinTestStatus.needSkin && status !== ChargeFormItemStatus.chargeBack);
