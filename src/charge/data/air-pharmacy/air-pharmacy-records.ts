import { JsonProperty } from "@/common-base-module/json-mapper";
import { GoodsInfo } from "@/data/goods/goods-info";
import type { PharmacyType } from "@/data/goods/goods-types";
import { DeliveryCompany } from "@/data/patient/delivery-info";
import type { DeliveryPayType } from "@/data/patient/patient-codes";
import { ChargeUsageInfo } from "../usage-info";
import type { MedicineScopeId } from "./air-pharmacy-codes";

// What goes to and comes from the service about outside pharmacies: whom to choose, where to send, what it costs.

/** A medicine of a form whose price is asked for. */
export class AirPharmacyItems {
  productId?: string;
  name?: string;
  unit?: string;
  unitCount?: number;
  unitPrice?: number;
  doseCount?: number;
}

/** The same with its price. */
export class AirPharmacyOrderItems extends AirPharmacyItems {
  totalPrice?: number;
  @JsonProperty({ type: GoodsInfo })
  productInfo?: GoodsInfo;
}

/** A medicine as a pharmacy would supply it. */
export class AirPharmacyOrderItem extends AirPharmacyOrderItems {
  goodsId?: string;
  type?: number;
  subType?: number;
  /** the common name */
  medicineCadn?: string;

  get displayName(): string {
    return this.medicineCadn?.trim() || this.name?.trim() || "";
  }
}

interface ScopeOption {
  name?: string;
}

/** The usages that a pharmacy accepts for what it makes of the herbs. */
export class BusinessScopeConfig {
  usageOptions?: ScopeOption[];
  usageLevelOptions?: ScopeOption[];
  dosageOptions?: ScopeOption[];
  freqOptions?: ScopeOption[];
}

/** One pharmacy's offer for a form. */
export class AirPharmacyVendor {
  vendorId?: string;
  vendorName?: string;
  /** tells the offers of one pharmacy apart */
  vendorUsageScopeId?: string;
  pharmacyType?: PharmacyType;
  /** the one chosen for the form */
  checked?: boolean;
  vendorAvailableMedicalStates?: MedicineScopeId[];
  @JsonProperty({ type: BusinessScopeConfig })
  businessScopeConfig?: BusinessScopeConfig;
  @JsonProperty({ type: Array, clazz: AirPharmacyOrderItem })
  orderItems?: AirPharmacyOrderItem[];
  totalPrice?: number;
  processPrice?: number;
  ingredientPrice?: number;
  /** the share of the herbs' weight that is left after processing */
  finishedRate?: number;
  finishedRateMin?: number;
  /** the least that it processes */
  minimum?: number;
  tags?: string[];
  /** names of the goods types that it supplies */
  restrictGoodsTypes?: string[];
  /** introduces the pharmacy */
  customDescImg?: { appCustomDescImg?: string };
}

/** What an outside pharmacy makes of herbs; its children are the states in which it hands that over. */
export class UsageScopesItem {
  /** a `UsageScopeId`, of the children a `MedicineScopeId` */
  id?: string;
  type?: number;
  parentId?: string;
  name?: string;
  /** the name to show */
  moxDisplayName?: string;
  isCanProcess?: number;
  @JsonProperty({ type: Array, clazz: () => UsageScopesItem })
  children?: UsageScopesItem[];
}

/** A form for which pharmacies are looked for. */
export interface VendorQuery {
  /** pieces or granules */
  goodsTypeId?: number | undefined;
  vendorId?: string | undefined;
  /** a `MedicineScopeId` */
  medicineStateScopeId?: string | undefined;
  /** a `UsageScopeId` */
  usageScopeId?: string | undefined;
  doseCount?: number | undefined;
  /** the lines of the form, as its sheet has them */
  airPharmacyFormItems?: readonly object[] | undefined;
  pharmacyNo?: number | undefined;
}

/** The virtual pharmacies that a clinic can choose from. */
export class VirtualPharmacyConfig {
  @JsonProperty({ type: Array, clazz: AirPharmacyVendor })
  vendors?: AirPharmacyVendor[];
}

/** A courier that a pharmacy offers. */
export class AirPharmacyDeliveryRule {
  id?: string;
  name?: string;
  deliveryPrice?: number;
  /** in words */
  ruleInfo?: string;
  deliveryRuleId?: string;
  payerTypes?: DeliveryPayType[];
}

class Region {
  addressProvinceId?: string;
  addressProvinceName?: string;
  addressCityId?: string;
  addressCityName?: string;
  addressDistrictId?: string;
  addressDistrictName?: string;
}

export class AirPharmacyDeliveryInfo extends Region {
  addressDetail?: string;
  deliveryName?: string;
  deliveryMobile?: string;
  deliveryPayType?: DeliveryPayType;
  logisticsCompanyId?: string;
}

/** The usage of a form together with what the pharmacy makes of its herbs. */
export class AirPharmacyUsageInfo extends ChargeUsageInfo {
  doseCount?: number;
  /** 中药饮片 or 中药颗粒 */
  specification?: string;
  specialRequirement?: string;
  /** skin test */
  ast?: number;
  usageType?: number;
  usageSubType?: number;
  isDecoction?: boolean;
  checked?: boolean;
  contactMobile?: string;
  payType?: number;
  processUsage?: string;
  processBagUnitCountDecimal?: number;
  finishedRate?: number;
  finishedRateMin?: number;
  verifySignatureStatus?: number;
}

/** A form whose price is asked for. */
export class AirPharmacyCalculateForm {
  /** the answer has it too */
  keyId?: string;
  sort?: number;
  vendorId?: string;
  goodsTypeId?: number;
  /** a `UsageScopeId` */
  usageScopeId?: string;
  /** a `MedicineScopeId` */
  medicineStateScopeId?: string;
  /** bags in all */
  totalProcessCount?: number;
  /** the form with which it is sent */
  deliveryPrimaryFormId?: string;
  @JsonProperty({ type: AirPharmacyDeliveryInfo })
  deliveryInfo?: AirPharmacyDeliveryInfo;
  @JsonProperty({ type: Array, clazz: AirPharmacyItems })
  items?: AirPharmacyItems[];
  @JsonProperty({ type: AirPharmacyUsageInfo })
  usageInfo?: AirPharmacyUsageInfo;
}

/** `price` for the first `unitCount`, then `additionalPrice` for every further `additionalCount`. */
export class AirPharmacyLadderInfo {
  id?: string;
  type?: number;
  unit?: string;
  unitCount?: number;
  price?: number;
  additionalCount?: number;
  additionalPrice?: number;
}

/** A region to which a delivery rule applies. */
export class AirPharmacyAddresses extends Region {
  id?: string;
  nodeType?: number;
}

class PriceRule {
  id?: string;
  type?: number;
  vendorId?: string;
  businessScopeId?: string;
  description?: string;
  /** in words */
  ruleInfo?: string;
  /** the same whatever the quantity */
  permanentPrice?: number;
  @JsonProperty({ type: AirPharmacyLadderInfo })
  ladderInfo?: AirPharmacyLadderInfo;
}

export class AirPharmacyOrderDeliveryRule extends PriceRule {
  name?: string;
  freePostageType?: number;
  freePostageUnit?: string;
  freePostageUnitCount?: number;
  /** in words */
  freePostageRuleInfo?: string;
  @JsonProperty({ type: Array, clazz: AirPharmacyAddresses })
  addresses?: AirPharmacyAddresses[];
  @JsonProperty({ type: DeliveryCompany })
  company?: DeliveryCompany;
}

/** What processing adds to the herbs, honey for example. */
export class AirPharmacyIngredient {
  id?: string;
  type?: number;
  description?: string;
  perUnit?: string;
  perUnitPrice?: number;
  perMatchingCount?: number;
  matchingPerUnitCount?: number;
  permanentCount?: number;
}

export class AirPharmacyOrderProcessRule extends PriceRule {
  finishedRate?: number;
  minimum?: number;
  @JsonProperty({ type: AirPharmacyIngredient })
  ingredient?: AirPharmacyIngredient;
}

/** What a form costs. */
export class AirPharmacyCalculateRspForm {
  keyId?: string;
  vendorId?: string;
  /** a `UsageScopeId` */
  usageScopeId?: string;
  /** a `MedicineScopeId` */
  medicineStateScopeId?: string;
  deliveryPrimaryFormId?: string;
  goodsTotalPrice?: number;
  processPrice?: number;
  ingredientPrice?: number;
  deliveryPrice?: number;
  totalPrice?: number;
  finishedRate?: number;
  /** whether the pharmacy can process these herbs */
  isCanProcess?: boolean;
  isOpenIngredient?: boolean;
  @JsonProperty({ type: Array, clazz: AirPharmacyOrderItems })
  orderItems?: AirPharmacyOrderItems[];
  @JsonProperty({ type: AirPharmacyOrderDeliveryRule })
  orderDeliveryRule?: AirPharmacyOrderDeliveryRule;
  @JsonProperty({ type: AirPharmacyOrderProcessRule })
  orderProcessRule?: AirPharmacyOrderProcessRule;
}

export class AirPharmacyCalculateRsp {
  @JsonProperty({ type: Array, clazz: AirPharmacyCalculateRspForm })
  forms?: AirPharmacyCalculateRspForm[];
}

/** Some orders that the clinic pays together. */
export interface AirPharmacyPayOrder {
  id?: string;
  totalFee?: number;
  /** what the clinic's wallet holds */
  accountBalance?: number;
}

export interface AirPharmacyOrderDetail {
  id?: string;
  chargeSheetId?: string;
  patientName?: string;
  vendorId?: string;
  vendorName?: string;
  doseCount?: number;
  goodsTotalPrice?: number;
  processPrice?: number;
  ingredientPrice?: number;
  deliveryPrice?: number;
  totalPrice?: number;
  created?: string;
}
