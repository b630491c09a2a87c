import type { GoodsTypeId } from "@/data/goods/goods-types";
import type { PharmacyListItem } from "@/data/goods/pharmacy";
import { userCenter } from "@/user-center/user-center";

export interface PharmacyQuery {
  initGoodsTypeId?: GoodsTypeId | undefined;
  customTypeId?: string | undefined;
  /** one that was chosen before */
  pharmacyNo?: number | undefined;
  departmentId?: string | undefined;
}

/** The clinic's first room, which every clinic with a pharmacy has. */
const mainPharmacyNo = 0;

/** Which pharmacy dispenses a new line or form. Nothing while the clinic's settings aren't known. */
export function initPrescriptionPharmacyInfo(query: PharmacyQuery): PharmacyListItem | undefined {
  const { initGoodsTypeId, customTypeId, pharmacyNo, departmentId } = query;
  const config = userCenter.inventoryClinicConfig;
  const pharmacies = config?.pharmacyList ?? [];
  return (
    pharmacies.find(({ no }) => no != null && no === pharmacyNo) ??
    config
      ?.filterPharmacyListWithGoodsType(initGoodsTypeId, customTypeId, departmentId)
      .find((pharmacy) => pharmacy?.no != null) ??
    pharmacies.find(({ no }) => no === mainPharmacyNo)
  );
}
