import { JsonProperty } from "@/common-base-module/json-mapper";
import { DispensingSheet } from "./dispensing-sheet";
import type { CompoundedStatus, DeliveredStatus, DispensingStatus, ProcessedStatus } from "./pharmacy-codes";

/** The state of a sheet after dispensing or a return. */
export class DispensingDrugRsp {
  id?: string;
  status?: DispensingStatus;
  statusName?: string;
}

export class RefundDrugRsp extends DispensingDrugRsp {}

/** The delivery as the service has saved it. */
export class PharmacyUpdateDeliveryInfoRsp {
  deliveryCompanyId?: string;
  deliveryCompanyName?: string;
  deliveryOrderNo?: string;
  addressProvinceId?: string;
  addressProvinceName?: string;
  addressCityId?: string;
  addressCityName?: string;
  addressDistrictId?: string;
  addressDistrictName?: string;
  addressDetail?: string;
  deliveryName?: string;
  deliveryMobile?: string;
}

/** The state after a check or the compounding was undone. */
export class DispensingCancelRsp {
  dispensingSheetId?: string;
  auditedStatus?: number;
  compoundedStatus?: CompoundedStatus;
  deliveredStatus?: DeliveredStatus;
  processedStatus?: ProcessedStatus;
}

/** A line paid by the social insurance that wouldn't be returned completely. */
class RefundPreCheckItem {
  dispensingFormItemId?: string;
  name?: string;
  unit?: string;
  /** what would have to be returned in addition */
  unitCount?: number;
  doseCount?: number;
}

export class RefundPreCheckRsp {
  isAllMedicareItemsSelected?: boolean;
  @JsonProperty({ type: Array, clazz: RefundPreCheckItem })
  preCheckItems?: RefundPreCheckItem[];
}

/** A page of a list of dispensing sheets, which have no forms there. */
export class GetDrugInvoiceListRsp {
  keyword?: string;
  @JsonProperty({ type: Array, clazz: DispensingSheet })
  result?: DispensingSheet[];
  offset?: number;
  limit?: number;
  totalCount?: number;
}

/** A change that this device has made to a dispensing sheet and the service has accepted. */
export abstract class PharmacyDataEvent {}

export class PharmacyDataEventDispense extends PharmacyDataEvent {
  constructor(readonly rsp: DispensingDrugRsp) {
    super();
  }
}

export class PharmacyDataEventRefund extends PharmacyDataEvent {
  constructor(readonly rsp: RefundDrugRsp) {
    super();
  }
}
