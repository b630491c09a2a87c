import Big from "big.js";
import { ChineseMedicineSpecType, PharmacyType } from "@/data/goods/goods-types";
import { userCenter } from "@/user-center/user-center";
import type { PrescriptionChineseForm, PrescriptionFormItem } from "../data/prescription/prescription-forms";

/** Granules that are weighed; only their amount can be told as that of herbs. */
function isWeighedGranule({ goodsInfo }: PrescriptionFormItem): boolean {
  return !!goodsInfo?.isMedicineChineseGranule && ["g", "克"].includes(goodsInfo.pieceUnit ?? "");
}

/** Which member holds a herb's amount: the doctor may count granules as the herbs that they stand for. */
export function getUnitCountField(
  form: Pick<PrescriptionChineseForm, "eqConversionRule">,
  line: PrescriptionFormItem,
): "eqUnitCount" | "unitCount" {
  const countsHerbs = form.eqConversionRule === ChineseMedicineSpecType.chinesePiece;
  return userCenter.enableEqCoefficient && countsHerbs && isWeighedGranule(line) ? "eqUnitCount" : "unitCount";
}

/** Granules may be counted as the herbs that they stand for, as the clinic and the form have it. */
export function countsAsHerb(form: PrescriptionChineseForm, line: PrescriptionFormItem): boolean {
  const isOwnPharmacy = (form.pharmacyType ?? PharmacyType.normal) === PharmacyType.normal;
  return isOwnPharmacy && getUnitCountField(form, line) === "eqUnitCount";
}

/** Puts a herb's amount where its form counts it. */
export function countHerb(form: PrescriptionChineseForm, line: PrescriptionFormItem): void {
  const amount = line.eqUnitCount ?? line.unitCount;
  const isHerb = countsAsHerb(form, line);
  line.eqCoefficient = isHerb ? line.goodsInfo?.eqCoefficient : undefined;
  line.eqUnitCount = isHerb ? amount : undefined;
  line.unitCount = isHerb ? undefined : amount;
}

/**
 * As much of a medicine in its other form: with the coefficient 4, 15 g of a herb are 3.75 g of granules. Herbs have no
 * coefficient; where the chain doesn't work with any, the doctor weighs anew.
 */
export function weightAs(weight: number, from: number | undefined, to: number | undefined): number {
  if (!userCenter.enableEqCoefficient) return weight;
  return new Big(weight)
    .times(from || 1)
    .div(to || 1)
    .round(2)
    .toNumber();
}
