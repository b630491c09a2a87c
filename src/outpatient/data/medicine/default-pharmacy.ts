import type { GoodsTypeId } from "@/data/goods/goods-types";
import type { PharmacyListItem } from "@/data/goods/pharmacy";
import { userCenter } from "@/user-center/user-center";

export interface PharmacyQuery {
  initGoodsTypeId?: GoodsTypeId | undefined;
  customTypeId?: string | undefined;
  /** an earlier choice */
  pharmacyNo?: number | undefined;
  departmentId?: string | undefined;
  /** where the goods was found; used if the clinic has no rule for its type */
  stockedIn?: number | undefined;
}

/** The number of the first store room, which every clinic with a pharmacy has. */
const mainPharmacyNo = 0;

/** The pharmacy for a new line or form. Undefined while the clinic's settings aren't loaded. */
export function initPrescriptionPharmacyInfo(query: PharmacyQuery): PharmacyListItem | undefined {
  const { initGoodsTypeId, customTypeId, pharmacyNo, departmentId, stockedIn } = query;
  const config = userCenter.inventoryClinicConfig;
  const pharmacies = config?.pharmacyList ?? [];
  return (
    pharmacies.find(({ no }) => no != null && no === pharmacyNo) ??
    config
      ?.filterPharmacyListWithGoodsType(initGoodsTypeId, customTypeId, departmentId)
      .find((pharmacy) => pharmacy?.no != null) ??
    config?.filterNormalPharmacyList.find(({ no }) => no != null && no === stockedIn) ??
    pharmacies.find(({ no }) => no === mainPharmacyNo)
  );
}
