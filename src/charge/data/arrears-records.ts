import { fromJsonToDate, JsonProperty } from "@/common-base-module/json-mapper";
import { MemberInfo } from "@/data/patient/patient";
import type { PayMethod } from "./charge-codes";
import type { CombineOrderTransaction } from "./payment/combined-orders";

// What patients owe the clinic, and how they repay it.

/** A sheet on which a patient still owes money. */
export class ChargeOweSheets {
  id?: string;
  chainId?: string;
  clinicId?: string;
  chargeSheetId?: string;
  patientId?: string;
  @JsonProperty({ fromJson: fromJsonToDate })
  created?: Date;
  status?: number;
  isOldRecord?: number;
  totalPrice?: number;
  receivedPrice?: number;
  refundedPrice?: number;
  /** still to repay */
  needPay?: number;
  /** the member card used on the sheet */
  memberId?: string;
  @JsonProperty({ type: MemberInfo })
  memberInfo?: MemberInfo;
  /** set on this device: to be repaid now */
  checked__?: boolean;
}

export class ChargeOweInfo {
  @JsonProperty({ type: Array, clazz: ChargeOweSheets })
  rows?: ChargeOweSheets[];
}

/** How a patient repays. */
export interface OwePayItem {
  payMode?: PayMethod;
  paySubMode?: number;
  amount?: number;
  /** cash given back */
  change?: number;
  /** the code that the cashier scanned from the payer's phone */
  authCode?: string;
  memberCardPassword?: string;
  /** of a card payment, the parts from gifts and from what the patient paid in */
  presentAmount?: number;
  principalAmount?: number;
  thirdPartyPayCardId?: string;
  thirdPartyPayCardBalance?: number;
  thirdPartyPayCardOwner?: string;
  thirdPartyPayIdCardNum?: string;
  thirdPartyPayTransactionId?: string;
  transactionIds?: string[];
}

export interface PayChargeOweSheetReq {
  oweSheetItems?: ChargeOweSheets[];
  patientId?: string;
  payItem?: OwePayItem;
  memberId?: string;
  chargeComment?: string;
}

/** The state of a repayment; `payStatus` as after any payment. */
interface OwePaid {
  id?: string;
  status?: number;
  payStatus?: number;
  combineOrderId?: string;
  /** by which the state of a waiting payment is asked for */
  combineOrderPayTransactionId?: string;
  thirdPayTaskId?: string;
}

/** One sheet was repaid. */
export interface ChargeOweSinglePaidRsp extends OwePaid {
  statusName?: string;
  needPay?: number;
  receivedFee?: number;
  isContainAirPharmacy?: number;
  airPharmacyOrderIds?: string[];
  isAirPharmacyCanPay?: number;
}

/** Several sheets were repaid together. */
export interface ChargeOweCombinePaidRsp extends OwePaid {
  items?: object[];
  combineOrderTransaction?: CombineOrderTransaction;
}
