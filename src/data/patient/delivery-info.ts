import { JsonProperty } from "@/common-base-module/json-mapper";
import type { DeliveryPayType } from "./patient-codes";

/** A courier company. */
export class DeliveryCompany {
  id?: string;
  name?: string;
  availablePayTypes?: DeliveryPayType[];
}

/** How and to which address medicines are sent: one of a patient's saved addresses, or the delivery of a sheet. */
export class DeliveryInfo {
  id?: string;
  chainId?: string;
  deliveryName?: string;
  deliveryMobile?: string;
  deliveryCountryCode?: string;
  addressProvinceId?: string;
  addressProvinceName?: string;
  addressCityId?: string;
  addressCityName?: string;
  addressDistrictId?: string;
  addressDistrictName?: string;
  addressDetail?: string;
  /** 0: the courier doesn't deliver there */
  isAvailable?: number;
  @JsonProperty({ type: DeliveryCompany })
  deliveryCompany?: DeliveryCompany;
  deliveryPayType?: DeliveryPayType;
  /** the courier's tracking number */
  deliveryOrderNo?: string;

  // only used while a sheet is edited; the service never sends them
  deliveryFee__?: number;
  expectDeliverFee__?: number;
  /** the stations of the parcel */
  __logisticTraceList?: unknown;

  /** the place alone, for records that hold it among others */
  address() {
    const { addressProvinceId, addressProvinceName, addressCityId, addressCityName } = this;
    const { addressDistrictId, addressDistrictName, addressDetail } = this;
    return {
      addressProvinceId,
      addressProvinceName,
      addressCityId,
      addressCityName,
      addressDistrictId,
      addressDistrictName,
      addressDetail,
    };
  }

  /** Empty if there is no address. */
  displayAddress(separator = "", withDetail = true): string {
    // a city such as 北京市 is its own province
    const region = new Set([this.addressProvinceName, this.addressCityName, this.addressDistrictName]);
    return [...region, withDetail && this.addressDetail].filter(Boolean).join(separator);
  }
}
