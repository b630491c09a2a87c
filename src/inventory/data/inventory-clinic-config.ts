export enum PharmacyFlag {
  notOpenPharmacy = 0,
  singlePharmacy = 10,
  manyPharmacy = 20,
}

/** The clinic's settings of stock, prices and pharmacies. */
export class InventoryClinicConfig {
  openPharmacyFlag?: PharmacyFlag;

  get isOpenMultiplePharmacy(): boolean {
    return this.openPharmacyFlag === PharmacyFlag.manyPharmacy;
  }
}
