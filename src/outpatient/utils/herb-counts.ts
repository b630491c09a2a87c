import { ChineseMedicineSpecType } from "@/data/goods/goods-types";
import { userCenter } from "@/user-center/user-center";
import type { PrescriptionChineseForm, PrescriptionFormItem } from "../data/prescription-forms";

/** Granules that are weighed; only their amount can be told as that of herbs. */
export function isWeighedGranule({ goodsInfo }: PrescriptionFormItem): boolean {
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
