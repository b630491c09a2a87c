/*
 * Translates lines between the charge sheet and the editor for prescriptions, and creates charge
 * lines from goods. On the way to the editor, the usage is flattened onto the line and the kind
 * and goods id get their other names; the way back reverses this and removes what only
 * prescription lines have. Both directions call themselves for the children of a composed line.
 * The lists are converted by the same two functions, but only the way to the editor filters.
 */
import { JsonMapper } from "@/common-base-module/json-mapper";
import { UUIDGen } from "@/common-base-module/uuid";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { countsPieces } from "@/data/goods/goods-stock";
import type { GoodsSubType, GoodsType } from "@/data/goods/goods-types";
import { PrescriptionFormItem } from "@/outpatient/data/prescription/prescription-forms";
import { ChargeFormItemStatus } from "../data/charge-codes";
import { ChargeFormItem } from "../data/charge-records";
import { ChargeUsageInfo } from "../data/usage-info";

// Converts charge lines to prescription lines and back. Members that only charge lines have are copied too, so that
// nothing is lost in an editor for prescriptions.

/** The members that only prescription lines have. */
const ofPrescriptions = new Set(Object.keys(new PrescriptionFormItem()));
// Members of both classes leave the set, so they are still copied. The names are read from new
// instances, so a member counts only if construction creates it.
for (const name of Object.keys(new ChargeFormItem())) ofPrescriptions.delete(name);

const withoutPrescription = (line: PrescriptionFormItem): object =>
  Object.fromEntries(Object.entries(line).filter(([name]) => !ofPrescriptions.has(name)));

/** The members of a usage. Charge lines keep them in a record of their own, prescription lines don't. */
const usageOf = (line: ChargeUsageInfo | PrescriptionFormItem = {}) => {
  // Missing members come out as undefined rather than being absent, so that assigning the result
  // also clears what was removed in the editor.
  const { usage, freq, dosage, dosageUnit, days, ivgtt, ivgttUnit, externalUnitCount } = line;
  return { usage, freq, dosage, dosageUnit, days, ivgtt, ivgttUnit, externalUnitCount };
};

export function chargeFormItemToPrescriptionFormItem(
  item: ChargeFormItem,
  defaultType?: GoodsType,
  defaultSubtype?: GoodsSubType,
): PrescriptionFormItem {
  // The usage is spread last, so its members win over members of the item with the same name.
  const line = JsonMapper.deserialize(PrescriptionFormItem, { ...item, ...usageOf(item.usageInfo) });
  return Object.assign(line, {
    type: item.productType ?? defaultType,
    subType: item.productSubType ?? defaultSubtype,
    displayName: item.displayName,
    goodsId: item.productId,
    composeChildren: item.composeChildren?.map((child) => chargeFormItemToPrescriptionFormItem(child)),
  });
}

/**
 * The kind is taken from the line, then from its goods, then from the caller. Children get no
 * defaults, so one without a kind of its own or of its goods stays without.
 */
export function prescriptionFormItemToChargeFormItem(
  line: PrescriptionFormItem,
  defaultType?: GoodsType,
  defaultSubtype?: GoodsSubType,
): ChargeFormItem {
  const { productInfo, goodsInfo, goodsId, productId } = line;
  const item = JsonMapper.deserialize(ChargeFormItem, {
    ...withoutPrescription(line),
    productInfo: goodsInfo,
    productType: line.type ?? productInfo?.type ?? defaultType,
    productSubType: line.subType ?? productInfo?.subType ?? defaultSubtype,
  });
  // An empty display name falls back to the copied name. The existing usage record is updated
  // instead of replaced, because it can hold members that the editor doesn't know, such as
  // executedTotalCount.
  return Object.assign(item, {
    name: line.displayName || item.name,
    productId: productId ?? goodsId ?? goodsInfo?.id,
    usageInfo: Object.assign(item.usageInfo ?? new ChargeUsageInfo(), usageOf(line)),
    composeChildren: line.composeChildren?.map((child) => prescriptionFormItemToChargeFormItem(child)),
  });
}

/** Leaves out the fees for processing and delivery. */
export function chargeFormItemsToPrescriptionFormItems(
  items: readonly ChargeFormItem[],
  defaultType?: GoodsType,
  defaultSubtype?: GoodsSubType,
): PrescriptionFormItem[] {
  // The result can be shorter than the input, so positions in the two lists needn't match.
  return items
    .filter((item) => !item.isDecoction && !item.isDelivery && !item.isIngredient)
    .map((item) => chargeFormItemToPrescriptionFormItem(item, defaultType, defaultSubtype));
}

export function prescriptionFormItemsToChargeFormItems(
  items: readonly PrescriptionFormItem[],
  defaultType?: GoodsType,
  defaultSubtype?: GoodsSubType,
): ChargeFormItem[] {
  // Nothing is filtered here: there is one charge line for each prescription line, in the same
  // order.
  return items.map((line) => prescriptionFormItemToChargeFormItem(line, defaultType, defaultSubtype));
}

export interface ChargeFormItemUsage
  extends Pick<
    ChargeFormItem,
    "doctorId" | "doctorName" | "nurseId" | "nurseName" | "departmentId" | "departmentName"
  > {
  unit?: string;
  count?: number;
  dosageCount?: number;
}

/** Creates a line that the service doesn't know yet. */
export function createChargeFormItem(goodsInfo: GoodsInfo, usage: ChargeFormItemUsage = {}): ChargeFormItem {
  // The defaults replace only undefined, so a count of 0 stays 0. An empty unit of the goods
  // counts as none.
  const { unit = goodsInfo.unit || goodsInfo.unitPreferPackage, count = 1, dosageCount = 1 } = usage;
  const { doctorId, doctorName, nurseId, nurseName, departmentId, departmentName } = usage;
  // The price and useDismounting both follow from the resolved unit and so must be set together.
  // For goods at 12 a box and 0.5 a piece, "片" gives 0.5 and 1, "盒" gives 12 and 0.
  return Object.assign(new ChargeFormItem(), {
    keyId: UUIDGen.generate(),
    localAdd: true,
    status: ChargeFormItemStatus.unCharged,
    name: goodsInfo.displayName,
    productId: goodsInfo.id,
    productType: goodsInfo.type,
    productSubType: goodsInfo.subType,
    productInfo: goodsInfo,
    unit,
    unitCount: count,
    doseCount: dosageCount,
    unitPrice: goodsInfo.unitPriceWithUnit(unit),
    useDismounting: countsPieces(goodsInfo, unit) ? 1 : 0,
    doctorId,
    doctorName,
    nurseId,
    nurseName,
    departmentId,
    departmentName,
  });
}
