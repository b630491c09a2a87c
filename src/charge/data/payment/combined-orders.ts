import type { PayMethod } from "../charge-codes";

// One payment for several sheets, and what an outside channel reports of it.

export interface CombineOrderTransaction {
  id?: string;
  orderId?: string;
  type?: number;
  payMode?: PayMethod;
  paySubMode?: number;
  payModeDisplayName?: string;
  amount?: number;
  refundedAmount?: number;
  /** of a card payment, the parts from gifts and from what the patient paid in */
  presentAmount?: number;
  principalAmount?: number;
  thirdPartyPayCardBalance?: number;
  thirdPartyPayCardId?: string;
  thirdPartyPayOrderId?: string;
  thirdPartyPayTransactionId?: string;
  thirdPartyPayInfo?: CombinePaidthirdPartyPayInfo;
  transactionRecords?: TransactionRecords[];
}

/** One order's share of the payment. */
export interface TransactionRecords {
  id?: string;
  businessId?: string;
  orderId?: string;
  orderItemId?: string;
  orderTransactionId?: string;
  amount?: number;
}

export interface CombinePaidthirdPartyPayInfo {
  transactionId?: string;
  thirdPartyTransactionId?: string;
  cardId?: string;
  cardOwner?: string;
  cardOwnerType?: string;
  idCardNum?: string;
  relationToPatient?: string;
  medType?: string;
  cardBalance?: number;
  receivableFee?: number;
  /** from the insured person's account, from the insurance's fund, from others */
  accountPaymentFee?: number;
  fundPaymentFee?: number;
  otherPaymentFee?: number;
  /** what the patient bears himself */
  selfConceitFee?: number;
  selfPayFee?: number;
  cqShebaoExtraInfo?: CqShebaoExtraInfo;
  hzShebaoExtraInfo?: HzShebaoExtraInfo;
  wechatPayInfo?: object;
}

/** Who has borne what, by one region's way of settling. */
export interface CqShebaoExtraInfo {
  accountBalance?: number;
  accountPaymentFee?: number;
  cashPaymentFee?: number;
  fundPaymentFee?: number;
  civilAidAmount?: number;
  civilAidOutpatientBalance?: number;
  civilServiceBack?: number;
  civilServiceSubsidy?: number;
  healthHelpFundFee?: number;
  largeClaimAmount?: number;
  otherPovertyReliefFee?: number;
  precisionPovertyFee?: number;
  singleDiseaseSupport?: number;
  totalSubstituteFee?: number;
}

/** Another region tells the account's balances, before the payment and after it. */
export interface HzShebaoExtraInfo {
  beforeCurYearBalance?: number;
  beforeAllYearBalance?: number;
  curYearBalance?: number;
  allYearBalance?: number;
  invoiceRemark?: string;
}
