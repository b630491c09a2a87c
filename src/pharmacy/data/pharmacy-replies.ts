import { JsonProperty } from "@/common-base-module/json-mapper";
import { DispensingSheet } from "./dispensing-sheet";
import type { CompoundedStatus, DeliveredStatus, DispensingStatus, ProcessedStatus } from "./pharmacy-codes";

/** What has become of a sheet, after dispensing and after a return. */
export class DispensingDrugRsp {
  id?: string;
  status?: DispensingStatus;
  statusName?: string;
}

export class RefundDrugRsp extends DispensingDrugRsp {}

/** The delivery as the service has it now. */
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

/** After an audit or a compounding was taken back. */
export class DispensingCancelRsp {
  dispensingSheetId?: string;
  auditedStatus?: number;
  compoundedStatus?: CompoundedStatus;
  deliveredStatus?: DeliveredStatus;
  processedStatus?: ProcessedStatus;
}

/** A line that the social insurance has paid and that would not come back in full. */
class RefundPreCheckItem {
  dispensingFormItemId?: string;
  name?: string;
  unit?: string;
  /** what would have to come back as well */
  unitCount?: number;
  doseCount?: number;
}

export class RefundPreCheckRsp {
  isAllMedicareItemsSelected?: boolean;
  @JsonProperty({ type: Array, clazz: RefundPreCheckItem })
  preCheckItems?: RefundPreCheckItem[];
}

/** A page of a dispensing list. Its rows have no forms. */
export class GetDrugInvoiceListRsp {
  keyword?: string;
  @JsonProperty({ type: Array, clazz: DispensingSheet })
  result?: DispensingSheet[];
  offset?: number;
  limit?: number;
  totalCount?: number;
}

/** Something that this device did to a dispensing sheet, once the service has accepted it. */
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
