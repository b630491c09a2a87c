import type { PayMethod } from "../charge-codes";

// A single payment for several sheets, and what outside channels report about it.

export interface CombineOrderTransaction {
  id?: string;
  orderId?: string;
  type?: number;
  payMode?: PayMethod;
  paySubMode?: number;
  payModeDisplayName?: string;
  amount?: number;
  refundedAmount?: number;
  /** for payments by card: the parts from bonus money and from paid-in money */
  presentAmount?: number;
  principalAmount?: number;
  thirdPartyPayCardBalance?: number;
  thirdPartyPayCardId?: string;
  thirdPartyPayOrderId?: string;
  thirdPartyPayTransactionId?: string;
  thirdPartyPayInfo?: CombinePaidthirdPartyPayInfo;
  transactionRecords?: TransactionRecords[];
}

/** The part of the payment for one order. */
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
  /** paid by the insured person's account, by the insurance's fund and by others */
  accountPaymentFee?: number;
  fundPaymentFee?: number;
  otherPaymentFee?: number;
  /** paid by the patient himself */
  selfConceitFee?: number;
  selfPayFee?: number;
  cqShebaoExtraInfo?: CqShebaoExtraInfo;
  hzShebaoExtraInfo?: HzShebaoExtraInfo;
  wechatPayInfo?: object;
}

/** How the amount is shared, in the form that one region uses. */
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

/** The account's balances before and after the payment, in the form that another region uses. */
export interface HzShebaoExtraInfo {
  beforeCurYearBalance?: number;
  beforeAllYearBalance?: number;
  curYearBalance?: number;
  allYearBalance?: number;
  invoiceRemark?: string;
}
