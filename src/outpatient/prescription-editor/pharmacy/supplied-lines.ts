import type { AirPharmacyOrderItem, AirPharmacyVendor } from "@/charge/data/air-pharmacy/air-pharmacy-records";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { UUIDGen } from "@/common-base-module/uuid";
import { ChineseMedicineSpecType } from "@/data/goods/goods-types";
import { dispensedAs } from "@/data/medicine/herb-amount";
import type { PrescriptionChineseForm, PrescriptionFormItem } from "@/outpatient/data/prescription/prescription-forms";
import { findHerbs } from "../../utils/herb-lookup";
import { takeHerb } from "../bloc/editor-lines";

// Converts the lines of a prescription to what another pharmacy supplies. A line that it doesn't have only keeps its
// name.

export function linesFromVendor(
  lines: readonly PrescriptionFormItem[],
  { orderItems = [] }: AirPharmacyVendor,
): PrescriptionFormItem[] {
  return lines.flatMap((line) => {
    const isNamedAlike = ({ displayName }: { displayName?: string }) => displayName === line.displayName;
    // the same herb may be in several lines, as pieces and as granules: each takes one item, the last all that are left
    const alike = lines.filter(isNamedAlike);
    const offered = orderItems.filter(isNamedAlike);
    const place = alike.indexOf(line);
    const first = Math.min(place, offered.length - 1);
    const supplied = offered.slice(first, place === alike.length - 1 ? undefined : first + 1);
    return supplied.length > 0 ? supplied.map((item, index) => lineOf(line, item, index > 0)) : [withoutGoods(line)];
  });
}

function lineOf(line: PrescriptionFormItem, item: AirPharmacyOrderItem, isFurther: boolean): PrescriptionFormItem {
  const { productId, type, subType, medicineCadn, unit, unitCount, unitPrice, totalPrice, productInfo } = item;
  return Object.assign(JsonMapper.copy(line), {
    productId,
    goodsId: item.goodsId ?? productId,
    type,
    subType,
    medicineCadn,
    productInfo,
    unit,
    unitCount,
    unitPrice,
    totalPrice,
    ...(isFurther && { keyId: UUIDGen.generate() }),
  });
}

function withoutGoods(line: PrescriptionFormItem): PrescriptionFormItem {
  const nothing = { productInfo: undefined, goodsId: undefined, productId: undefined, medicineCadn: undefined };
  return Object.assign(JsonMapper.copy(line), nothing);
}

/** Replaces the clinic's herbs, such as those of a template, by the pharmacy's. What it doesn't have stays as it is. */
export function takeOffered(
  { prescriptionFormItems: lines = [] }: PrescriptionChineseForm,
  { orderItems = [] }: AirPharmacyVendor,
): void {
  for (const line of lines) {
    const offered = orderItems.filter(
      ({ displayName, productInfo }) => productInfo && displayName === line.displayName,
    );
    const item = offered.find(({ productInfo }) => productInfo?.id === line.productInfo?.id) ?? offered[0];
    if (!item) continue;
    if (item.productInfo?.id !== line.productInfo?.id) takeHerb(line, item.productInfo, line.cMSpec);
    line.unitPrice = item.unitPrice ?? line.unitPrice;
  }
}

/** The clinic's own herbs of that kind, or a partner's. */
export async function linesFromClinic(
  lines: readonly PrescriptionFormItem[],
  spec: ChineseMedicineSpecType,
  pharmacyNo?: number,
): Promise<PrescriptionFormItem[]> {
  const found = await findHerbs(lines, {}, { spec, pharmacyNo });
  return lines.map((line) => {
    const supplied = JsonMapper.copy(line);
    takeHerb(supplied, found.get(line.keyId), ChineseMedicineSpecType.fullNames()[spec]);
    return supplied;
  });
}

/**
 * The lines that another pharmacy is asked for. Those that the present one doesn't have have lost their goods, and get the
 * clinic's: the next pharmacy may have them.
 */
export async function linesToAskFor(
  lines: readonly PrescriptionFormItem[],
  spec: ChineseMedicineSpecType,
): Promise<PrescriptionFormItem[]> {
  const found = await linesFromClinic(
    lines.filter(({ goodsInfo }) => !goodsInfo?.id),
    spec,
  );
  return lines.map((line) => found.find(({ keyId }) => keyId === line.keyId) ?? line);
}

/**
 * The lines to send when asking for an offer, with the quantities that would be handed out. For granules these depend
 * on their strength, which an earlier offer tells.
 */
export function linesToOffer(
  lines: readonly PrescriptionFormItem[],
  spec: ChineseMedicineSpecType,
  offered: readonly AirPharmacyOrderItem[] = [],
): PrescriptionFormItem[] {
  const unknown = { isMedicineChineseGranule: spec === ChineseMedicineSpecType.chineseGranule };
  return lines.map((line) => {
    const goods = offered.find(({ displayName }) => displayName === line.displayName)?.productInfo ?? unknown;
    const counts = { unitCount: dispensedAs(goods, line), eqUnitCount: undefined, eqCoefficient: undefined };
    return Object.assign(JsonMapper.copy(line), counts);
  });
}
