import { isOn } from "@/data/settings/switches";

/** The clinic's account with the outside pharmacies that prepare and deliver herbal medicines. */
export class ClinicAirPharmacyConfig {
  /** 1: the clinic has switched it on */
  openSwitch?: number;
  /** 1: the clinic is offered it at all; absent when the service doesn't say */
  isSupportAirPharmacy?: number;
  historySwitch?: number;
  innerFlag?: number;
  clinicId?: string;
  clinicName?: string;
  /** where parcels for the clinic go */
  addressProvinceId?: string;
  addressCityId?: string;
  balance?: number;
  frozenBalance?: number;
  availableBalance?: number;

  get canUseAirPharmacy(): boolean {
    return isOn(this.isSupportAirPharmacy) && isOn(this.openSwitch);
  }

  /** The same, as long as the service doesn't say otherwise. */
  get isOffered(): boolean {
    return this.isSupportAirPharmacy === undefined || this.canUseAirPharmacy;
  }
}

/** The pharmacy without shelves, whose orders a partner fills. */
export class ClinicVirtualPharmacyConfig {
  /** 1: open */
  isVirtualPharmacyOpen?: number;
}
