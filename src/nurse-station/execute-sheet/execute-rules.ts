import {
  ChargeFormItemStatus,
  ChargeInvoiceType,
  ChargeSourceFormType,
  ChargeStatus,
  ExecuteInfusionSkinTestStatus,
} from "@/charge/data/charge-codes";
import type { ChargeFormItem, SkinTest } from "@/charge/data/charge-form-item";
import type { ChargeInvoiceDetailData } from "@/charge/data/charge-records";
import { needsExecution, unitsKept } from "@/charge/data/charge-rules";
import { GoodsSubType, GoodsType } from "@/data/goods/goods-types";
import { ChargeExecuteStatus } from "../data/nurse-codes";

const { infusionPrescription, westernPrescription } = ChargeSourceFormType;
const { treatment, treatmentPhysiotherapy, treatmentOther } = GoodsSubType;
const treatments = [treatment, treatmentPhysiotherapy, treatmentOther];
// clinics can also record nursing care
const services = [GoodsType.examination, GoodsType.otherGoods49, GoodsType.nurseProduct];

const takenBack = [ChargeFormItemStatus.refunded, ChargeFormItemStatus.chargeBack];

export const isPrescribedMedicine = ({ sourceFormType__ }: ChargeFormItem): boolean =>
  sourceFormType__ === infusionPrescription || sourceFormType__ === westernPrescription;

/** How often the item has to be carried out in total. For medicines that isn't the number of boxes. */
export const totalCount = (item: ChargeFormItem): number =>
  isPrescribedMedicine(item) ? (item.usageInfo?.executedTotalCount ?? 0) : unitsKept(item);

export const remainingCount = (item: ChargeFormItem): number =>
  Math.round(totalCount(item) - (item.executedUnitCount ?? 0));

/** How many are usually done at once: one, or one for each acupuncture point. */
export function defaultCount(item: ChargeFormItem): number {
  const points = item.acupoints ?? [];
  const atOnce = points.reduce((sum, { position }) => sum + (position === "双" ? 2 : 1), 0) || 1;
  return Math.min(remainingCount(item), atOnce);
}

/** Whether a product is carried out, and not handed over. */
export function productIsExecuteItem(productType?: GoodsType, productSubType?: GoodsSubType): boolean {
  if (productType === GoodsType.treatment) return !!productSubType && treatments.includes(productSubType);
  return productType !== undefined && services.includes(productType);
}

/** The item itself, or the parts of a package deal that a nurse carries out. */
export const executableParts = (item: ChargeFormItem): ChargeFormItem[] =>
  (item.isPackage ? (item.composeChildren ?? []) : [item]).filter(needsExecution);

export const openParts = (item: ChargeFormItem): ChargeFormItem[] =>
  executableParts(item).filter((part) => part.drugsCanExecutive && remainingCount(part) > 0);

export function needExecutive(item: ChargeFormItem, onlyExecuteAfterPaid = false): boolean {
  const { status = ChargeFormItemStatus.unCharged } = item;
  if (status === ChargeFormItemStatus.refunded) return false;
  const isPaid = status !== ChargeFormItemStatus.unCharged;
  return (isPaid || !onlyExecuteAfterPaid) && openParts(item).length > 0;
}

/** Whether a test is to be done, or was done. Nobody tests for a medicine that the patient doesn't get any more. */
export const needsSkinTest = ({ ast, astResult, status = ChargeFormItemStatus.unCharged }: ChargeFormItem): boolean =>
  !!astResult || (ast === ExecuteInfusionSkinTestStatus.needSkin && !takenBack.includes(status));

/**
 * Whether storing the answer would replace a result that the nurse hasn't seen, or a positive one. `known` is what the
 * service has now, `shown` what the answer began with.
 */
export function replacesResult(known: SkinTest | undefined, shown: SkinTest | undefined, answer: SkinTest): boolean {
  if (!known?.result) return false;
  const isNews = known.result !== shown?.result || known.description !== shown?.description;
  return isNews || (known.result === "阳性" && answer.result !== "阳性");
}

/**
 * The medicine by which the progress and the button of an infusion go. A refunded one doesn't hold up the others.
 */
export const leadOf = (
  infusion: readonly ChargeFormItem[],
  canExecute: (item: ChargeFormItem) => boolean,
): ChargeFormItem =>
  infusion.find(canExecute) ??
  infusion.find((item) => needExecutive(item)) ??
  infusion.findLast(({ status }) => status !== ChargeFormItemStatus.refunded) ??
  infusion.at(-1)!;

export const itemsOf = (sheet: ChargeInvoiceDetailData | undefined): ChargeFormItem[] =>
  sheet?.chargeForms?.flatMap(({ chargeFormItems = [] }) => chargeFormItems) ?? [];

export const isExecuted = ({ executeStatus }: ChargeInvoiceDetailData): boolean =>
  executeStatus === ChargeExecuteStatus.EXECUTION_ORDER_STATUS_EXECUTED;

const hasExecuteRecord = (sheet: ChargeInvoiceDetailData): boolean =>
  itemsOf(sheet).some((item) => [item, ...(item.composeChildren ?? [])].some((part) => part.itemIsExcuted));

/** Whether a sheet can be changed: only if a nurse has written it, and nothing is paid or executed yet. */
export const executeSheetCanModified = (sheet: ChargeInvoiceDetailData): boolean =>
  sheet.type === ChargeInvoiceType.therapy &&
  sheet.status === ChargeStatus.unCharged &&
  !sheet.isClosed &&
  !isExecuted(sheet) &&
  !hasExecuteRecord(sheet);
