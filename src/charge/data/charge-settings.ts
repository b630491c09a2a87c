import { fromJsonToDate, JsonProperty } from "@/common-base-module/json-mapper";
import { DeliveryCompany } from "@/data/patient/delivery-info";
import type { BargainingBusinessKey, MatchType, PayMethod } from "./charge-codes";

// How a clinic charges, and how the herbs of a sheet are processed.

/** How the herbs of one form are processed. */
export class ProcessInfo {
  id?: string;
  keyId?: string;
  /** the herbal form */
  chargeFormId?: string;
  checked?: boolean;
  type?: number;
  subType?: number;
  name?: string;
  /** for one dose */
  processBagUnitCount?: number;
  /** bags in all */
  totalProcessCount?: number;
  contactMobile?: string;
  ruleInfo?: unknown;
  isMarkRule?: number;
  processFee?: number;
  processUsageInfo?: unknown;
  processRemark?: string;
  /** when the patient fetches it */
  @JsonProperty({ fromJson: fromJsonToDate })
  takeMedicationTime?: Date;
  /** the patient has to say when */
  isNeedAssignmentTime?: boolean;
}

/** A way to process herbs. The first level is the kind (`type`), its children are the sub kinds (`subType`). */
export class ProcessRule {
  id?: string;
  name?: string;
  type?: number;
  subType?: number;
  @JsonProperty({ type: Array, clazz: () => ProcessRule })
  children?: ProcessRule[];
  /** how much of the herbs' weight the product keeps */
  finishedRate?: number;
  /** in grams */
  minimum?: number;
}

/** What delivery to an address costs. */
export class DeliveryFeeRule {
  id?: string;
  name?: string;
  @JsonProperty({ type: DeliveryCompany })
  deliveryCompany?: DeliveryCompany;
  /** the rule in words */
  ruleInfo?: string;
  type?: number;
  price?: number;
  isFreePostage?: number;
  /** from how much of what on delivery is free */
  freePostageType?: number;
  freePostageUnitCount?: number;
  freePostageUnit?: string;
  status?: number;
}

/** Names who or what may be bargained with. */
export class ChargeBargainingRule {
  businessKey?: BargainingBusinessKey;
  /** `typeRefId` is the id of what the match names */
  productTypeMatches?: { type?: MatchType; typeRefId?: string }[];
}

/** What an employee has set for charging. */
export class DispensingSettingConfig {
  /** 1: medicines are dispensed as soon as they are paid */
  paid?: { sameTimeDispensing?: number };
}

/** What a clinic asks of its members. */
export class PatientParams {
  /** 1: who pays with a member card has to enter its password */
  enableMemberPassword?: number;
  enableMemberRecharge?: number;
  memberRechargeMinAmount?: number;
  enableAutoUpgradeMember?: number;
  autoUpgradeMemberType?: number;
}

/** A way to pay that the clinic offers. */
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
