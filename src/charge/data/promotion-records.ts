import { fromJsonToDate, JsonProperty } from "@/common-base-module/json-mapper";
import { add } from "@/data/goods/quantities";
import { MemberInfo, Patient } from "@/data/patient/patient";
import { ChargePromotionUseType } from "./charge-codes";

// What may lower the price of a charge sheet. The service offers it with each calculation, the cashier chooses, and the
// choice goes back with the next one.

/** A line of the sheet and what the offer takes off it. */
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
  /** here too `canUsed` is what can be used */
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

/** Gives something away from a certain amount on. */
export class GiftPromotion {
  id?: string;
  name?: string;
  checked?: boolean;
  /** the cashier's choice */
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

/** All coupons of one kind that the patient holds. */
export class CouponPromotion {
  id?: string;
  couponId?: string;
  couponIds?: string[];
  name?: string;
  checked?: boolean;
  /** the cashier's choice, with `currentCount` */
  expectedChecked?: boolean;
  discountPrice?: number;
  discountedPrice?: number;
  /** held */
  totalCount?: number;
  /** of use now */
  availableCount?: number;
  /** used this time */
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
  /** so many points make one yuan */
  pointsDeductionRat?: number;
  maxDeductionPrice?: number;
  totalPoints?: number;
  checked?: boolean;
  checkedDeductionPrice?: number;
}

/** A service that a card pays for by the piece. */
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

/** A goods that points can pay for. */
export class PatientPointDeductProductPromotions {
  goodsId?: string;
  goodsName?: string;
  checked?: boolean;
  currentCount?: number;
  maxDeductCount?: number;
  /** points for one deduction */
  deductionUnitCount?: number;
  totalDeductPrice?: number;
  isCanBeUsed?: ChargePromotionUseType;
  @JsonProperty({ type: Array, clazz: ItemDeductedDetails })
  itemDeductedDetails?: ItemDeductedDetails[];
}

/** A prepaid card that can pay for services of the sheet. Its holder may be another patient. */
export class PatientCardPromotion {
  id?: string;
  name?: string;
  type?: number;
  checked?: boolean;
  /** negative */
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

/** The cards and points as chosen in the panel of card deductions. */
export interface ServiceDeductCollection {
  patientCardPromotions?: PatientCardPromotion[];
  patientPointDeductProductPromotions?: PatientPointDeductProductPromotions[];
}

/** A prepaid card in a list of cards. */
export class ChargePatientCards {
  id?: string;
  name?: string;
  payModeId?: string;
  patientId?: string;
  patientName?: string;
  patientMobile?: string;
  cardBalance?: number;
  /** what may pay for the sheet at hand */
  availableBalance?: number;
  /** of the balance, the parts from gifts and from what the patient paid in */
  present?: number;
  principal?: number;
  endDate?: string;
}

/** A prepaid card offered as a way to pay. */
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

/** What the chosen ones take off. */
export function computedDiscountPricce(list: readonly Discount[] = []): number {
  return add(...list.map(({ checked, discountPrice }) => (checked ? discountPrice : 0)));
}

export const promotionsTotalPrice = ({ promotions }: Offers): number => computedDiscountPricce(promotions);

export interface CardDeductions {
  totalDeductPrice: number;
  /** names of the cards that pay for a service */
  serviceDeductName: string[];
  /** a chosen card could pay for services, but none of them is chosen */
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
  /** there is something that points can pay for */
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
