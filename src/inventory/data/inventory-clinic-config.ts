/*
 * Holds a clinic's pharmacy settings, mapped from JSON, and derives one answer from them.
 */
import { JsonProperty } from "@/common-base-module/json-mapper";
import { PharmacyListItem } from "@/data/goods/pharmacy";

export enum PharmacyFlag {
  notOpenPharmacy = 0,
  singlePharmacy = 10,
  manyPharmacy = 20,
}

/** The clinic's settings of stock, prices and pharmacies. */
export class InventoryClinicConfig {
  openPharmacyFlag?: PharmacyFlag;
  @JsonProperty({ type: Array, clazz: PharmacyListItem })
  pharmacyList?: PharmacyListItem[];

  /**
   * Only the flag decides, not the list's length; a missing flag gives false.
   */
  get isOpenMultiplePharmacy(): boolean {
    return this.openPharmacyFlag === PharmacyFlag.manyPharmacy;
  }
}
