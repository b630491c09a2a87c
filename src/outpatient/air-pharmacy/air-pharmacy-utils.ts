import { ChineseGoodType, ChineseMedicineSpecType } from "@/data/goods/goods-types";

export class AirPharmacyUtils {
  /** Fewer doses of herbal pieces an outside pharmacy doesn't decoct. */
  static readonly MIN_DOSE_COUNT_WHEN_PIECE = 3;

  static specificationToType(specification?: string): ChineseGoodType {
    const isGranule = ChineseMedicineSpecType.typeFromName(specification) === ChineseMedicineSpecType.chineseGranule;
    return isGranule ? ChineseGoodType.chineseGranule : ChineseGoodType.chinesePiece;
  }
}
