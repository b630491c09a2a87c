import { ChineseGoodType, ChineseMedicineSpecType } from "@/data/goods/goods-types";

export class AirPharmacyUtils {
  /** An outside pharmacy decocts herbal pieces only from this number of doses on. */
  static readonly MIN_DOSE_COUNT_WHEN_PIECE = 3;

  static specificationToType(specification?: string): ChineseGoodType {
    const isGranule = ChineseMedicineSpecType.typeFromName(specification) === ChineseMedicineSpecType.chineseGranule;
    return isGranule ? ChineseGoodType.chineseGranule : ChineseGoodType.chinesePiece;
  }
}
