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

/**
 * A change to a charge sheet that this device has made and the service has accepted. The subclass tells what has
 * changed.
 */
export abstract class ChargeEvent {}

/** A sale that was only stored on this device has been paid. */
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

/** A refunded sheet has been charged again. */
export class ChargeEventRenewpaid extends ChargeEvent {
  constructor(readonly rsp: ChargeRenewpaidRsp) {
    super();
  }
}

/** The remaining amount of a sheet has been paid. */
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

/** The patient has been paid what earlier refunds still owed him. */
export class ChargeEventPaidBack extends ChargeEvent {
  constructor(readonly rsp: ChargePaidBackRsp) {
    super();
  }
}

/** The debt on a sheet has been repaid. */
export class ChargeOweSinglePaid extends ChargeEvent {
  constructor(readonly rsp: ChargeOweSinglePaidRsp) {
    super();
  }
}

/** A sale has been put on hold on the service. */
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

/** The number of sheets in each list of the clinic. */
export class SummaryParams {
  allCount?: number;
  draftCount?: number;
  normalCount?: number;
  onlineCount?: number;
  /** with an open debt */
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
  /** whether the page consists of local drafts; only used on this device */
  fromDraft?: boolean;
  @JsonProperty({ type: SummaryParams })
  summary?: SummaryParams;
}

// `ChargeAgent` has these two under the same names.

export const chargeStatusPublisher = new Subject<ChargeEvent>();
/** emits the counts of the list that was loaded last */
export const chargeListTotalProvider = new Subject<SummaryParams>();
