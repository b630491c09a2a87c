import type { GoodsInfo } from "@/data/goods/goods-info";
import { countsPieces } from "@/data/goods/goods-stock";
import { GoodsType } from "@/data/goods/goods-types";
import { MedicineUsage } from "../data/medicine/medicine-usage";
import { expectPrice, isSameWish, wishOf } from "../data/prescription/line-bargaining";
import type { PrescriptionFormItem } from "../data/prescription/prescription-forms";

/** Adds to a line the usage record that editors work with. */
export function fillItemFromPrescription(line: PrescriptionFormItem): PrescriptionFormItem {
  line.inputUsages = MedicineUsage.fromPrescriptionFormItem(line);
  return line;
}

/** The members that a line copies from its goods, for readers without the goods' record. */
export function goodsMembers(goods: GoodsInfo): Partial<PrescriptionFormItem> {
  const { id: goodsId, type, subType, medicineCadn, manufacturer, cMSpec, materialSpec, extendSpec } = goods;
  const { packageUnit, pieceUnit, pieceNum, packagePrice, piecePrice, packageCostPrice } = goods;
  const { stockPackageCount, stockPieceCount } = goods;
  return {
    goodsId,
    productId: goodsId,
    type,
    subType,
    medicineCadn,
    manufacturer,
    cMSpec,
    materialSpec,
    extendSpec,
    packageUnit,
    pieceUnit,
    pieceNum,
    packagePrice,
    piecePrice,
    packageCostPrice,
    stockPackageCount,
    stockPieceCount,
  };
}

/**
 * Writes an editor's values into a line, as the reverse of `MedicineUsage.fromPrescriptionFormItem`. Members that no
 * editor shows are kept.
 */
export function fillPrescriptionFromItem(
  line: PrescriptionFormItem,
  goods: GoodsInfo,
  usage = new MedicineUsage(),
): PrescriptionFormItem {
  const { unit, unitCount, eqUnitCount, ast, astResult, totalPrice, fractionPrice, pharmacyInfo } = usage;
  const { doctorId, doctorName, departmentId, departmentName, nurseId, nurseName } = usage;
  const { dose, days, freq } = courseOf(goods, usage);
  Object.assign(line, goodsMembers(goods), {
    productInfo: goods,
    displayName: goods.displayName,
    children: goods.children ?? line.children,
    composeChildren: goods.composeChildren ?? line.composeChildren,
    surgeryDetail: goods.surgeryDetail ?? line.surgeryDetail,
    unit,
    unitCount,
    eqUnitCount,
    eqCoefficient: eqUnitCount == null ? undefined : (goods.eqCoefficient ?? line.eqCoefficient),
    useDismounting: countsPieces(goods, unit) ? 1 : 0,
    unitPrice: usage.unitPrice ?? (unit ? goods.unitPriceWithUnit(unit) : undefined),
    totalPrice,
    fractionPrice,
    usage: usage.usage?.name,
    dosage: doseText(line.dosage, dose),
    dosageUnit: usage.dosage?.dosageUnit,
    freq: freq?.en,
    days,
    ast,
    astResult,
    [noteMember(line, goods)]: usage.specialRequirement?.name || undefined,
    chargeType: usage.selfProvidedStatus,
    pharmacyNo: pharmacyInfo?.no,
    pharmacyType: pharmacyInfo?.type,
    acupoints: usage.acuPoints?.map((point) => ({ ...point })),
    toothNos: usage.toothNos && [...usage.toothNos],
    doctorId,
    doctorName,
    departmentId,
    departmentName,
    nurseId,
    nurseName,
  });
  const isElsewhere = line.pharmacyNo !== undefined && line.pharmacyNo !== goods.pharmacyNo;
  if (isElsewhere && goods.pharmacyGoodsStockList) line.resetStockByPharmacyNo();
  const wish = {
    unitPrice: usage.expectedUnitPrice,
    totalPrice: usage.expectedTotalPrice,
    ratio: usage.expectedTotalPriceRatio,
  };
  // an unchanged price request keeps the name of the employee who made it
  if (!isSameWish(wishOf(line), wish)) expectPrice(line, wish);
  return line;
}

/** A treatment or product has a daily amount in place of the dose. */
function courseOf({ type }: GoodsInfo, { supportInputDays, dosage, days, freq }: MedicineUsage) {
  if (type === GoodsType.medicine || !supportInputDays) return { dose: dosage?.count, days, freq };
  return { dose: supportInputDays.dailyDosage, days: supportInputDays.days, freq: supportInputDays.freq };
}

/** A dose that didn't change stays as it was written, "1-2" or "0.50". */
function doseText(written: string | undefined, dose: number | undefined): string | undefined {
  if (dose === undefined) return undefined;
  if (dose === (Number(written) || 0)) return written;
  return String(dose);
}

/**
 * The member for the remark: medicines use another one than treatments and goods. An existing remark stays where it is.
 */
function noteMember({ specialRequirement, remark }: PrescriptionFormItem, { type }: GoodsInfo) {
  if (specialRequirement) return "specialRequirement";
  return remark || type !== GoodsType.medicine ? "remark" : "specialRequirement";
}
