/*
 * Decides whether an order is too small for an outside pharmacy and words the reason; undefined
 * means that nothing stands in its way. Orders for other pharmacies pass at once, then the doses
 * of decocted pieces are counted, then the total weight is compared.
 */
import { ChineseMedicineSpecType } from "@/data/goods/goods-types";
import { multiply } from "@/data/goods/quantities";
import { MedicineScopeId } from "@/data/medicine/air-pharmacy-codes";
import { AirPharmacyUtils } from "./air-pharmacy-utils";

export interface HerbalOrder {
  isAirPharmacy: boolean;
  chineseSpecType: ChineseMedicineSpecType;
  medicineStateScopeId?: string | undefined;
  doseCount?: number | undefined;
  /** grams of one dose */
  dosageWeight?: number | undefined;
  /** the least grams that the pharmacy processes */
  minimum?: number | undefined;
}

/** Why an outside pharmacy won't take the order. */
export function smallestOrderText(order: HerbalOrder): string | undefined {
  const { isAirPharmacy, chineseSpecType, medicineStateScopeId, doseCount = 0, dosageWeight = 0, minimum } = order;
  if (!isAirPharmacy) return undefined;
  const { MIN_DOSE_COUNT_WHEN_PIECE } = AirPharmacyUtils;
  const isDecocted =
    chineseSpecType === ChineseMedicineSpecType.chinesePiece && medicineStateScopeId === MedicineScopeId.daiJian;
  // Comes before the weight, so only one reason is given: 2 doses of 100 g also miss a minimum of
  // 500 g, but only the doses are named.
  if (isDecocted && doseCount < MIN_DOSE_COUNT_WHEN_PIECE) return `${MIN_DOSE_COUNT_WHEN_PIECE}剂起煎`;
  // A missing minimum or one of 0 switches this check off.
  return minimum && minimum > multiply(dosageWeight, doseCount) ? `起做量${minimum}g` : undefined;
}
