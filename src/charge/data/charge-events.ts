import { Subject } from "rxjs";
import { JsonProperty } from "@/common-base-module/json-mapper";
import type { ChargeOweSinglePaidRsp } from "./arrears-records";
import { ChargeInvoiceDetailData } from "./charge-records";
import type {
  ChargePaidBackRsp,
  ChargePayRsp,
  ChargeRefundRsp,
  ChargeRenewpaidRsp,
  ChargeRepaidRsp,
  KivRetailChargeRsp,
} from "./payment/payment-replies";
import type { SheetToStore } from "./payment/payment-requests";

/** Something that this device did to a charge sheet, once the service has accepted it. The class tells what. */
export abstract class ChargeEvent {}

/** A sale that was on this device only was paid. */
export class ChargeEventDirectCharge extends ChargeEvent {
  constructor(
    readonly draftId: string | undefined,
    readonly payRsp: KivRetailChargeRsp,
  ) {
    super();
  }
}

export class ChargeEventPaid extends ChargeEvent {
  constructor(readonly rsp: ChargePayRsp) {
    super();
  }
}

/** A refunded sheet was charged anew. */
export class ChargeEventRenewpaid extends ChargeEvent {
  constructor(readonly rsp: ChargeRenewpaidRsp) {
    super();
  }
}

/** The rest of a sheet was paid. */
export class ChargeEventRepaid extends ChargeEvent {
  constructor(readonly rsp: ChargeRepaidRsp) {
    super();
  }
}

export class ChargeEventRefund extends ChargeEvent {
  constructor(readonly rsp: ChargeRefundRsp) {
    super();
  }
}

/** The patient got money back for what had been refunded before. */
export class ChargeEventPaidBack extends ChargeEvent {
  constructor(readonly rsp: ChargePaidBackRsp) {
    super();
  }
}

/** The patient's debt on a sheet was repaid. */
export class ChargeOweSinglePaid extends ChargeEvent {
  constructor(readonly rsp: ChargeOweSinglePaidRsp) {
    super();
  }
}

/** A sheet was put on hold on the service. */
export class ChargeEventSafeDraft extends ChargeEvent {
  constructor(readonly data: ChargeInvoiceDetailData) {
    super();
  }
}

export class ChargeEventDeleteNetworkDraft extends ChargeEvent {
  constructor(readonly chargeId: string) {
    super();
  }
}

export class ChargeEventSafeChargeInvoice extends ChargeEvent {
  constructor(
    readonly data: ChargeInvoiceDetailData,
    /** as it was sent */
    readonly newData: SheetToStore,
  ) {
    super();
  }
}

export class ChargeEventPushOrder extends ChargeEvent {
  constructor(readonly chargeSheetId: string) {
    super();
  }
}

export class ChargeEventClosed extends ChargeEvent {
  constructor(readonly rsp: unknown) {
    super();
  }
}

/** How many sheets the clinic's lists hold. */
export class SummaryParams {
  allCount?: number;
  draftCount?: number;
  normalCount?: number;
  onlineCount?: number;
  /** with a debt that is still open */
  owedCount?: number;
  unchargedCount?: number;
}

/** A page of the charge list. */
export class SearchChargeInvoiceResult {
  keyword?: string;
  @JsonProperty({ type: Array, clazz: ChargeInvoiceDetailData })
  result?: ChargeInvoiceDetailData[];
  offset?: number;
  limit?: number;
  totalCount?: number;
  /** set on this device: made of local drafts */
  fromDraft?: boolean;
  @JsonProperty({ type: SummaryParams })
  summary?: SummaryParams;
}

// `ChargeAgent` offers both under the same names.

export const chargeStatusPublisher = new Subject<ChargeEvent>();
/** the counts of the latest list */
export const chargeListTotalProvider = new Subject<SummaryParams>();
