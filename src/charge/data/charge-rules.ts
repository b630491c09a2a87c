import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import { StockInfo } from "@/data/goods/goods-stock";
import { GoodsType, PharmacyType, stockedTypes } from "@/data/goods/goods-types";
import { add, multiply } from "@/data/goods/quantities";
import { WesternMedicine } from "@/data/medicine/usage-tables";
import { DeliveryInfo } from "@/data/patient/delivery-info";
import config from "@/language/config";
import { joinTexts, usageText } from "@/outpatient/data/medicine/usage-text";
import { acuPointsCount as countOf } from "@/outpatient/data/prescription/acupoints";
import { ChargeFormItemStatus } from "./charge-codes";
import type { ChargeForm } from "./charge-form";
import type { ChargeFormItem } from "./charge-form-item";

// Rules for the forms and lines of a charge sheet. The records have members that call these functions.

const isAbove = (count: number | undefined, limit = 0): boolean => (count ?? 0) > limit;

// texts and prices of a line

export function itemName(item: ChargeFormItem): string {
  if (item.isRegistration) return "挂号费";
  if (item.isDecoction) return item.name || "煎药费";
  if (item.isDelivery) return "快递费";
  if (item.isFamilyDoctorSign) return item.name ?? "";
  return item.goodsInfo?.displayName || item.name || "";
}

export function priceSpec(item: ChargeFormItem): string {
  // show all decimals, because a gram of herbs may cost less than a cent
  return `${config.t("¥")}${KIVUtils.paddingMoney(item.sourceUnitPrice ?? 0)}/${item.displayUnit}`;
}

export function itemUsageInfo(item: ChargeFormItem, noIvgtt: boolean, separator: string, noDosage: boolean): string {
  return item.usageInfo ? usageText(item.usageInfo, { noIvgtt, separator, noDosage }) : "";
}

export function displayTotalPrice(item: ChargeFormItem): number {
  return item.expectedTotalPrice ?? item.totalPrice ?? multiply(item.unitPrice, item.unitCount);
}

export function setUnit(item: ChargeFormItem, unit: string): void {
  item.unit = unit;
  const goods = item.goodsInfo;
  if (!goods || item.isExamination || item.isExaminationTest) return;
  const isPackage = unit === goods.packageUnit;
  item.unitPrice = isPackage ? goods.packagePrice : goods.piecePrice;
  item.useDismounting = isPackage ? 0 : 1;
}

interface Amount {
  unit?: string;
  unitCount?: number | undefined;
  /** for granules given by the weight of the raw herb */
  eqUnitCount?: number | undefined;
  doseCount?: number;
}

/**
 * Changes the amount; missing members stay as they are. An agreed total was for the old amount, so it is replaced by
 * the resulting unit price, unless the unit changes.
 */
export function changeAmount(item: ChargeFormItem, amount: Amount): void {
  const { unit = item.unit, unitCount = item.unitCount, doseCount = item.doseCount } = amount;
  const isBargained = item.expectedTotalPrice !== undefined;
  if (unit && unit !== item.unit) {
    setUnit(item, unit);
    item.expectedUnitPrice = undefined;
    item.expectedTotalPrice = undefined;
  } else if (isBargained && (unitCount !== item.unitCount || doseCount !== item.doseCount)) {
    item.expectedUnitPrice = item.unitPrice;
    item.expectedTotalPrice = undefined;
  }
  // the entered weight of the raw herb doesn't match the new quantity any more
  if (unitCount !== item.unitCount || amount.eqUnitCount !== undefined) item.eqUnitCount = amount.eqUnitCount;
  item.unitCount = unitCount;
  item.doseCount = doseCount;
}

// stock of a line

const needsNoStock = (item: ChargeFormItem): boolean =>
  item.isRegistration ||
  item.isDelivery ||
  item.isDecoction ||
  item.isTreatment ||
  item.isPhysiotherapy ||
  item.isExamination ||
  item.isExaminationTest ||
  item.isNurseProductFee ||
  item.isSelfProvided;

export function stockInfo(item: ChargeFormItem, pharmacyType?: PharmacyType): StockInfo {
  const goods = item.goodsInfo;
  if (!goods || pharmacyType === PharmacyType.virtual || needsNoStock(item)) return new StockInfo(true);
  const doseCount = Number(item.doseCount) || 0;
  return goods.stockInfo(item.unit, item.unitCount, doseCount, undefined, undefined, undefined, pharmacyType);
}

export function resetStockByPharmacyNo(item: ChargeFormItem): void {
  const goods = item.goodsInfo;
  if (!goods) return;
  const stock = goods.pharmacyGoodsStockList?.find(({ pharmacyNo }) => pharmacyNo === item.pharmacyNo);
  item.stockPackageCount = goods.stockPackageCount = stock?.stockPackageCount ?? 0;
  item.stockPieceCount = goods.stockPieceCount = stock?.stockPieceCount ?? 0;
  goods.pharmacyNo = stock?.pharmacyNo;
  goods.pharmacyName = stock?.pharmacyName ?? "";
}

// refund and execution of a line

export function canRefund(item: ChargeFormItem): boolean {
  const isPaid = item.status === ChargeFormItemStatus.charged || item.status === ChargeFormItemStatus.partRefund;
  const refundable = item.isShowDeductTag ? item.canRefundDeductCount : item.canRefundUnitCount;
  return isPaid && !item.isSelfProvided && isAbove(refundable) && isAbove(item.canRefundDoseCount);
}

/**
 * The ordered units without refunded ones, which `unitCount` still contains. Only known for services: of goods, the
 * pharmacy may have handed out a part, which can't be refunded either.
 */
export function unitsKept({ status, productType, unitCount = 0, ...item }: Partial<ChargeFormItem>): number {
  if (status === ChargeFormItemStatus.refunded) return 0;
  if (status !== ChargeFormItemStatus.partRefund || stockedTypes.includes(productType!)) return unitCount;
  const refundable = item.isShowDeductTag ? item.canRefundDeductCount : item.canRefundUnitCount;
  return Math.min(unitCount, refundable ?? unitCount);
}

export const acuPointsCount = (item: ChargeFormItem): number => countOf(item.acupoints);

/** How many times an external treatment is carried out in total. */
export function externalPrescriptionUnitCount(item: ChargeFormItem): number {
  return (item.unitCount ?? 1) / (item.usageInfo?.externalUnitCount || 1);
}

/** Whether nurses carry it out. */
export const needsExecution = (item: ChargeFormItem): boolean => isAbove(item.needExecutive);

const isDone = 2;

export function drugsCanExecutive(item: ChargeFormItem): boolean {
  const { executeStatus = 1 } = item;
  return needsExecution(item) && executeStatus > 0 && executeStatus !== isDone;
}

export function drugsUsageExecutive({ usageInfo }: ChargeFormItem): boolean {
  return WesternMedicine.usage.some(({ type, name }) => name === usageInfo?.usage && (type === 2 || name === "外用"));
}

export function drugsExecutiveCount({ executedUnitCount, usageInfo }: ChargeFormItem): boolean {
  return isAbove(usageInfo?.executedTotalCount, executedUnitCount);
}

export function drugsHasBeenExecuted(item: ChargeFormItem): boolean {
  if (!item.isPackage) return isAbove(item.executedUnitCount) && drugsCanExecutive(item);
  return !!item.composeChildren?.some((child) => needsExecution(child) && isAbove(child.executedUnitCount));
}

// forms

export function formUsageInfo({ usageInfo, isChinesePrescription }: ChargeForm, separator: string): string {
  if (!usageInfo || !isChinesePrescription) return "";
  const { freq, dailyDosage, usage, usageLevel } = usageInfo;
  return joinTexts([freq, dailyDosage, usage, usageLevel], separator);
}

export function getDeliveryInfo(form: ChargeForm): DeliveryInfo | undefined {
  if (form.deliveryInfo) return form.deliveryInfo;
  const info = form.getFormItem(GoodsType.deliveryFee)?.productInfo;
  return info instanceof DeliveryInfo ? info : undefined;
}

export const totalRealPayPrice = (form: ChargeForm): number => add(form.totalPrice, form.totalDiscountPrice);

export function doseCount(form: ChargeForm): number | undefined {
  const medicine = form.chargeFormItems?.find((item) => !item.isDecoction && !item.isDelivery && !item.isIngredient);
  return medicine?.doseCount ?? form.doseCount__;
}

export const dispensedUnit = (form: ChargeForm): number => form.chargeFormItems?.filter(canRefund).length ?? 0;

/** The doses of the herb of which most can be refunded: the patient may have got fewer of it than of others. */
export function currentCanRefundDoseCount({ chargeFormItems = [] }: ChargeForm): number {
  return Math.max(0, ...chargeFormItems.filter(canRefund).map((item) => item.__allCanRefundDoseCount ?? 0));
}

export interface PharmacyChoice {
  type?: PharmacyType;
  no?: number;
  name?: string;
}

export function handleChangePharmacy(form: ChargeForm, { type, no, name }: PharmacyChoice = {}): void {
  form.pharmacyType = type;
  form.pharmacyNo = no;
  form.pharmacyName = name;
  for (const item of form.chargeFormItems ?? []) {
    item.pharmacyType = type;
    item.pharmacyNo = no;
    item.pharmacyName = name || item.pharmacyName;
    resetStockByPharmacyNo(item);
  }
}

/** The fee for processing the herbs. */
export function decoctionFee({ chargeForms = [] }: { chargeForms?: ChargeForm[] }): number {
  const items = chargeForms.filter((form) => form.isDecoction).flatMap((form) => form.chargeFormItems ?? []);
  return add(...items.map((item) => (item.isDecoction ? item.unitPrice : 0)));
}
