import { JsonProperty } from "@/common-base-module/json-mapper";
import { GoodsInfo } from "@/data/goods/goods-info";
import type { PharmacyType } from "@/data/goods/goods-types";
import type { MedicineScopeId } from "@/data/medicine/air-pharmacy-codes";
import { DeliveryCompany } from "@/data/patient/delivery-info";
import type { DeliveryPayType } from "@/data/patient/patient-codes";
import { ChargeUsageInfo } from "../usage-info";

// Requests and replies about outside pharmacies: the choice of a pharmacy, the delivery and the price.

/** A medicine in a form to be priced. */
export class AirPharmacyItems {
  productId?: string;
  name?: string;
  unit?: string;
  unitCount?: number;
  unitPrice?: number;
  doseCount?: number;
}

/** A priced medicine. */
export class AirPharmacyOrderItems extends AirPharmacyItems {
  totalPrice?: number;
  @JsonProperty({ type: GoodsInfo })
  productInfo?: GoodsInfo;
}

/** A medicine that an outside pharmacy supplies. */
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

/** The usages that a pharmacy allows for a product. */
export class BusinessScopeConfig {
  usageOptions?: ScopeOption[];
  usageLevelOptions?: ScopeOption[];
  dosageOptions?: ScopeOption[];
  freqOptions?: ScopeOption[];
}

/** A pharmacy's offer for a form. */
export class AirPharmacyVendor {
  vendorId?: string;
  vendorName?: string;
  /** distinguishes several offers of one pharmacy */
  vendorUsageScopeId?: string;
  pharmacyType?: PharmacyType;
  /** whether it is chosen for the form */
  checked?: boolean;
  vendorAvailableMedicalStates?: MedicineScopeId[];
  @JsonProperty({ type: BusinessScopeConfig })
  businessScopeConfig?: BusinessScopeConfig;
  @JsonProperty({ type: Array, clazz: AirPharmacyOrderItem })
  orderItems?: AirPharmacyOrderItem[];
  totalPrice?: number;
  processPrice?: number;
  ingredientPrice?: number;
  /** the share of the herbs' weight that remains after processing */
  finishedRate?: number;
  finishedRateMin?: number;
  /** the smallest quantity that it processes */
  minimum?: number;
  tags?: string[];
  /** names of the types of goods that it supplies */
  restrictGoodsTypes?: string[];
  /** a picture that introduces the pharmacy */
  customDescImg?: { appCustomDescImg?: string };
}

/** A product that outside pharmacies make from herbs. Its children are the states in which they supply it. */
export class UsageScopesItem {
  /** a `UsageScopeId`; for children a `MedicineScopeId` */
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

/** The search for pharmacies that can supply a form. */
export interface VendorQuery {
  /** pieces or granules */
  goodsTypeId?: number | undefined;
  vendorId?: string | undefined;
  /** a `MedicineScopeId` */
  medicineStateScopeId?: string | undefined;
  /** a `UsageScopeId` */
  usageScopeId?: string | undefined;
  doseCount?: number | undefined;
  /** the lines of the form, as they are on its sheet */
  airPharmacyFormItems?: readonly object[] | undefined;
  pharmacyNo?: number | undefined;
}

/** The virtual pharmacies available to the clinic. */
export class VirtualPharmacyConfig {
  @JsonProperty({ type: Array, clazz: AirPharmacyVendor })
  vendors?: AirPharmacyVendor[];
}

/** A courier offered by a pharmacy. */
export class AirPharmacyDeliveryRule {
  id?: string;
  name?: string;
  deliveryPrice?: number;
  /** the rule as a text */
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

/** The usage of a form, and how the pharmacy processes its herbs. */
export class AirPharmacyUsageInfo extends ChargeUsageInfo {
  doseCount?: number;
  /** "中药饮片" or "中药颗粒" */
  specification?: string;
  specialRequirement?: string;
  /** whether a skin test is needed */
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

/** A form to be priced. */
export class AirPharmacyCalculateForm {
  /** also in the answer, to find the form again */
  keyId?: string;
  sort?: number;
  vendorId?: string;
  goodsTypeId?: number;
  /** a `UsageScopeId` */
  usageScopeId?: string;
  /** a `MedicineScopeId` */
  medicineStateScopeId?: string;
  /** total number of bags */
  totalProcessCount?: number;
  /** the form together with which it is sent */
  deliveryPrimaryFormId?: string;
  @JsonProperty({ type: AirPharmacyDeliveryInfo })
  deliveryInfo?: AirPharmacyDeliveryInfo;
  @JsonProperty({ type: Array, clazz: AirPharmacyItems })
  items?: AirPharmacyItems[];
  @JsonProperty({ type: AirPharmacyUsageInfo })
  usageInfo?: AirPharmacyUsageInfo;
}

/** Costs `price` up to `unitCount`, and `additionalPrice` for each further `additionalCount`. */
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
  /** the rule as a text */
  ruleInfo?: string;
  /** a fixed price for any quantity */
  permanentPrice?: number;
  @JsonProperty({ type: AirPharmacyLadderInfo })
  ladderInfo?: AirPharmacyLadderInfo;
}

export class AirPharmacyOrderDeliveryRule extends PriceRule {
  name?: string;
  freePostageType?: number;
  freePostageUnit?: string;
  freePostageUnitCount?: number;
  /** the rule for free delivery as a text */
  freePostageRuleInfo?: string;
  @JsonProperty({ type: Array, clazz: AirPharmacyAddresses })
  addresses?: AirPharmacyAddresses[];
  @JsonProperty({ type: DeliveryCompany })
  company?: DeliveryCompany;
}

/** An ingredient that is added during processing, such as honey. */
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

/** The price of a form. */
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

/** Orders that the clinic pays together. */
export interface AirPharmacyPayOrder {
  id?: string;
  totalFee?: number;
  /** the balance of the clinic's wallet */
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
