import { isOn } from "@/data/settings/switches";

/** The clinic's account with outside pharmacies, which prepare and deliver herbal medicines. */
export class ClinicAirPharmacyConfig {
  /** 1: the clinic has switched it on */
  openSwitch?: number;
  /** 1: the service is available to this clinic; absent if unknown */
  isSupportAirPharmacy?: number;
  historySwitch?: number;
  innerFlag?: number;
  clinicId?: string;
  clinicName?: string;
  /** the address for parcels to the clinic */
  addressProvinceId?: string;
  addressCityId?: string;
  balance?: number;
  frozenBalance?: number;
  availableBalance?: number;

  get canUseAirPharmacy(): boolean {
    return isOn(this.isSupportAirPharmacy) && isOn(this.openSwitch);
  }

  /** Like `canUseAirPharmacy`, but also true while the service doesn't say. */
  get isOffered(): boolean {
    return this.isSupportAirPharmacy === undefined || this.canUseAirPharmacy;
  }
}

/** The virtual pharmacy: it has no stock, and a partner fills its orders. */
export class ClinicVirtualPharmacyConfig {
  /** 1: open */
  isVirtualPharmacyOpen?: number;
}
