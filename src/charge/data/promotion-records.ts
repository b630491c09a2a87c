import { fromJsonToDate, JsonProperty } from "@/common-base-module/json-mapper";
import { add } from "@/data/goods/quantities";
import { MemberInfo, Patient } from "@/data/patient/patient";
import { ChargePromotionUseType } from "./charge-codes";

// The discounts for a charge sheet. Each calculation lists what is available. The cashier's choice is sent with the
// next calculation.

/** A line of the sheet and its discount. */
class PromotionProductItem {
  id?: string;
  name?: string;
  discountPrice?: number;
}

export class Promotion {
  id?: string;
  name?: string;
  type?: number;
  checked?: boolean;
  discountPrice?: number;
  /** despite the name, `canUsed` means that it can be used */
  isCannotBeUsed?: ChargePromotionUseType;
  @JsonProperty({ type: Array, clazz: PromotionProductItem })
  productItems?: PromotionProductItem[];
  @JsonProperty({ type: MemberInfo })
  memberInfo?: MemberInfo;
}

export class GiftGoodItems {
  id?: string;
  name?: string;
  type?: number;
  subType?: number;
  count?: number;
  unit?: string;
  reason?: string;
}

export class GiftCoupon {
  id?: string;
  promotionId?: string;
  name?: string;
  unitCount?: number;
  count?: number;
  reason?: string;
}

/** A promotion with gifts or a discount from a certain amount on. */
export class GiftPromotion {
  id?: string;
  name?: string;
  checked?: boolean;
  /** whether the cashier has chosen it */
  expectedChecked?: boolean;
  orderThresholdPrice?: number;
  discountPrice?: number;
  @JsonProperty({ type: Array, clazz: GiftGoodItems })
  giftGoodItems?: GiftGoodItems[];
  @JsonProperty({ type: Array, clazz: GiftCoupon })
  giftCoupons?: GiftCoupon[];
  @JsonProperty({ type: Array, clazz: PromotionProductItem })
  productItems?: PromotionProductItem[];
  isCanBeUsed?: ChargePromotionUseType;
}

export class CouponDetails {
  id?: string;
  patientId?: string;
  name?: string;
  summary?: string;
  orderThresholdPrice?: number;
  discountedPrice?: number;
  @JsonProperty({ fromJson: fromJsonToDate })
  expireTime?: Date;
  @JsonProperty({ fromJson: fromJsonToDate })
  validBegin?: Date;
  @JsonProperty({ fromJson: fromJsonToDate })
  validEnd?: Date;
}

/** All coupons of the same type that the patient has. */
export class CouponPromotion {
  id?: string;
  couponId?: string;
  couponIds?: string[];
  name?: string;
  checked?: boolean;
  /** whether the cashier has chosen it, together with `currentCount` */
  expectedChecked?: boolean;
  discountPrice?: number;
  discountedPrice?: number;
  /** how many the patient has */
  totalCount?: number;
  /** how many can be used now */
  availableCount?: number;
  /** how many are used now */
  currentCount?: number;
  @JsonProperty({ type: Array, clazz: PromotionProductItem })
  productItems?: PromotionProductItem[];
  isCanBeUsed?: ChargePromotionUseType;
  @JsonProperty({ type: CouponDetails })
  coupon?: CouponDetails;

  compareKey(): string | undefined {
    return this.id;
  }
}

export class PatientPointsInfo {
  /** how many points are worth one yuan */
  pointsDeductionRat?: number;
  maxDeductionPrice?: number;
  totalPoints?: number;
  checked?: boolean;
  checkedDeductionPrice?: number;
}

/** A service that can be paid by a number of uses on a card. */
export class DeductItem {
  id?: string;
  checked?: boolean;
  goodsName?: string;
  deductPrice?: number;
  isCanDeduct?: number;
  availableDeductTotalCount?: number;
  checkedCount?: number;
  leftCount?: number;
  isGivingLimit?: number;
}

export class ItemDeductedDetails {
  id?: string;
  presentId?: string;
  promotionId?: string;
  availableDeductCount?: number;
  deductedCount?: number;
}

/** A goods that can be paid with points. */
export class PatientPointDeductProductPromotions {
  goodsId?: string;
  goodsName?: string;
  checked?: boolean;
  currentCount?: number;
  maxDeductCount?: number;
  /** the points needed for one unit */
  deductionUnitCount?: number;
  totalDeductPrice?: number;
  isCanBeUsed?: ChargePromotionUseType;
  @JsonProperty({ type: Array, clazz: ItemDeductedDetails })
  itemDeductedDetails?: ItemDeductedDetails[];
}

/** A prepaid card that can be used to pay services of the sheet. It may belong to another patient. */
export class PatientCardPromotion {
  id?: string;
  name?: string;
  type?: number;
  checked?: boolean;
  /** a negative number */
  totalDeductPrice?: number;
  patientId?: string;
  patientName?: string;
  patientMobile?: string;
  @JsonProperty({ type: Patient })
  patient?: Patient;
  @JsonProperty({ type: Array, clazz: DeductItem })
  deductItems?: DeductItem[];
  isOutOfUseRangeCard?: number;
  @JsonProperty({ type: Array, clazz: PatientPointDeductProductPromotions })
  patientPointDeductProductPromotions?: PatientPointDeductProductPromotions[];
}

/** The cards and points chosen in the panel for card deductions. */
export interface ServiceDeductCollection {
  patientCardPromotions?: PatientCardPromotion[];
  patientPointDeductProductPromotions?: PatientPointDeductProductPromotions[];
}

/** A prepaid card in a list. */
export class ChargePatientCards {
  id?: string;
  name?: string;
  payModeId?: string;
  patientId?: string;
  patientName?: string;
  patientMobile?: string;
  cardBalance?: number;
  /** the part of the balance that can be used for this sheet */
  availableBalance?: number;
  /** the parts of the balance: bonus money and paid-in money */
  present?: number;
  principal?: number;
  endDate?: string;
}

/** A prepaid card that can be used as a payment method. */
export class CanPaidPatientCard extends ChargePatientCards {
  @JsonProperty({ type: Array, clazz: PromotionProductItem })
  productItems?: PromotionProductItem[];
}

interface Discount {
  checked?: boolean;
  discountPrice?: number;
}

interface Offers extends ServiceDeductCollection {
  promotions?: Promotion[];
}

/** The sum of the chosen discounts. */
export function computedDiscountPricce(list: readonly Discount[] = []): number {
  return add(...list.map(({ checked, discountPrice }) => (checked ? discountPrice : 0)));
}

export const promotionsTotalPrice = ({ promotions }: Offers): number => computedDiscountPricce(promotions);

export interface CardDeductions {
  totalDeductPrice: number;
  /** names of the cards used to pay services */
  serviceDeductName: string[];
  /** whether a chosen card could pay services, but none was selected */
  isExistService: boolean;
}

export function computedTotalDeductPrice({ patientCardPromotions = [] }: Offers): CardDeductions {
  const cards = patientCardPromotions.filter(({ checked }) => checked);
  const withServices = cards.filter(({ deductItems }) => deductItems?.length);
  const paysForService = ({ deductItems }: PatientCardPromotion) => !!deductItems?.some(({ checked }) => checked);
  return {
    totalDeductPrice: add(...cards.map(({ totalDeductPrice }) => totalDeductPrice)),
    serviceDeductName: withServices.filter(paysForService).map(({ name = "" }) => name),
    isExistService: !withServices.every(paysForService),
  };
}

export interface PointDeductions {
  pointTotalDeductPrice: number;
  pointDeductProductName: string[];
  /** whether there are goods that points can pay */
  hasPointDeduct: boolean;
}

export function computedPointDeductProductInfo(offers: Offers): PointDeductions {
  const products = offers.patientPointDeductProductPromotions ?? [];
  const chosen = products.filter(({ checked }) => checked);
  return {
    pointTotalDeductPrice: add(...chosen.map(({ totalDeductPrice }) => totalDeductPrice)),
    pointDeductProductName: chosen.flatMap(({ goodsName }) => goodsName || []),
    hasPointDeduct: products.some(({ isCanBeUsed }) => isCanBeUsed !== ChargePromotionUseType.cannotUsed),
  };
}
