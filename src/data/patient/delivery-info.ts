import { JsonProperty } from "@/common-base-module/json-mapper";
import type { DeliveryPayType } from "./patient-codes";

/** A courier. */
export class DeliveryCompany {
  id?: string;
  name?: string;
  availablePayTypes?: DeliveryPayType[];
}

/** Where medicines are sent and how: one of a patient's saved addresses, or the delivery of one sheet. */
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
  /** 0: out of the courier's reach */
  isAvailable?: number;
  @JsonProperty({ type: DeliveryCompany })
  deliveryCompany?: DeliveryCompany;
  deliveryPayType?: DeliveryPayType;
  /** the courier's number of the parcel */
  deliveryOrderNo?: string;

  // set while a sheet is edited, never by the service
  deliveryFee__?: number;
  expectDeliverFee__?: number;
  /** how the parcel travelled */
  __logisticTraceList?: unknown;

  /** Empty without an address. */
  displayAddress(separator = "", withDetail = true): string {
    const region = [this.addressProvinceName, this.addressCityName, this.addressDistrictName];
    return (withDetail ? [...region, this.addressDetail] : region).filter(Boolean).join(separator);
  }
}
