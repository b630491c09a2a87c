import { fromJsonToDate, JsonProperty } from "@/common-base-module/json-mapper";
import { MemberInfo } from "@/data/patient/patient";
import type { PayMethod } from "./charge-codes";
import type { CombineOrderTransaction } from "./payment/combined-orders";

// Debts of patients and their repayment.

/** A sheet that a patient hasn't paid completely. */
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
  /** the remaining debt */
  needPay?: number;
  /** the member card used on the sheet */
  memberId?: string;
  @JsonProperty({ type: MemberInfo })
  memberInfo?: MemberInfo;
  /** whether it is chosen to be repaid now; only used on this device */
  checked__?: boolean;
}

export class ChargeOweInfo {
  @JsonProperty({ type: Array, clazz: ChargeOweSheets })
  rows?: ChargeOweSheets[];
}

/** One payment method's part of a repayment. */
export interface OwePayItem {
  payMode?: PayMethod;
  paySubMode?: number;
  amount?: number;
  /** the change in cash */
  change?: number;
  /** the payment code scanned from the payer's phone */
  authCode?: string;
  memberCardPassword?: string;
  /** for payments by card: the parts from bonus money and from paid-in money */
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

/** The state of a repayment. `payStatus` is the same as for other payments. */
interface OwePaid {
  id?: string;
  status?: number;
  payStatus?: number;
  combineOrderId?: string;
  /** needed to ask for the state of a payment that is still waiting */
  combineOrderPayTransactionId?: string;
  thirdPayTaskId?: string;
}

/** The answer to the repayment of one sheet. */
export interface ChargeOweSinglePaidRsp extends OwePaid {
  statusName?: string;
  needPay?: number;
  receivedFee?: number;
  isContainAirPharmacy?: number;
  airPharmacyOrderIds?: string[];
  isAirPharmacyCanPay?: number;
}

/** The answer to the repayment of several sheets together. */
export interface ChargeOweCombinePaidRsp extends OwePaid {
  items?: object[];
  combineOrderTransaction?: CombineOrderTransaction;
}
