import { fromJsonToDate, JsonProperty } from "@/common-base-module/json-mapper";
import { DeliveryCompany } from "@/data/patient/delivery-info";
import type { BargainingBusinessKey, MatchType, PayMethod } from "./charge-codes";

// Settings for charging, and for the processing of herbs.

/** How the herbs of a form are processed. */
export class ProcessInfo {
  id?: string;
  keyId?: string;
  /** the form with the herbs */
  chargeFormId?: string;
  checked?: boolean;
  type?: number;
  subType?: number;
  name?: string;
  /** bags for one dose */
  processBagUnitCount?: number;
  /** total number of bags */
  totalProcessCount?: number;
  contactMobile?: string;
  ruleInfo?: unknown;
  isMarkRule?: number;
  processFee?: number;
  processUsageInfo?: unknown;
  processRemark?: string;
  /** when the patient will collect it */
  @JsonProperty({ fromJson: fromJsonToDate })
  takeMedicationTime?: Date;
  /** whether that time is required */
  isNeedAssignmentTime?: boolean;
}

/** A way of processing herbs. The first level is the type, its children are the sub-types. */
export class ProcessRule {
  id?: string;
  name?: string;
  type?: number;
  subType?: number;
  @JsonProperty({ type: Array, clazz: () => ProcessRule })
  children?: ProcessRule[];
  /** the share of the herbs' weight that the product has */
  finishedRate?: number;
  /** in grams */
  minimum?: number;
}

/** The cost of delivery to an address. */
export class DeliveryFeeRule {
  id?: string;
  name?: string;
  @JsonProperty({ type: DeliveryCompany })
  deliveryCompany?: DeliveryCompany;
  /** the rule as a text */
  ruleInfo?: string;
  type?: number;
  price?: number;
  isFreePostage?: number;
  /** the quantity or amount from which delivery is free */
  freePostageType?: number;
  freePostageUnitCount?: number;
  freePostageUnit?: string;
  status?: number;
}

/** A rule that tells who may change prices, or of what. */
export class ChargeBargainingRule {
  businessKey?: BargainingBusinessKey;
  /** `typeRefId` is the id of the goods or type of goods */
  productTypeMatches?: { type?: MatchType; typeRefId?: string }[];
}

/** An employee's settings for charging. */
export class DispensingSettingConfig {
  /** 1: medicines are dispensed directly after payment */
  paid?: { sameTimeDispensing?: number };
}

/** The clinic's rules for members. */
export class PatientParams {
  /** 1: payments with a member card need its password */
  enableMemberPassword?: number;
  enableMemberRecharge?: number;
  memberRechargeMinAmount?: number;
  enableAutoUpgradeMember?: number;
  autoUpgradeMemberType?: number;
}

/** A payment method of the clinic. */
export class ChargePayModeConfigs {
  payModeId?: string;
  name?: string;
  type?: PayMethod;
  sort?: number;
  isEnable?: number;
  enableIcon?: string;
  disableIcon?: string;
  shortcutKey?: string;
}
