/*
 * Derives short texts and yes-or-no answers from the offers of a sheet, for the rows, hints and
 * panels that show them. The functions read the records without changing them and share the two
 * use types, which some fields named as a flag also hold. Missing lists count as empty.
 */
import { ChargePromotionUseType } from "../data/charge-codes";
import type { ChargeInvoiceDetailData } from "../data/charge-records";
import type {
  CouponPromotion,
  DeductItem,
  GiftPromotion,
  PatientCardPromotion,
  PatientPointsInfo,
  Promotion,
} from "../data/promotion-records";

const { canUsed, cannotUsed } = ChargePromotionUseType;

/** The level of the member whose card is used. For another person's card it includes the name. */
export function memberTextOf({ promotions = [], patient, memberType__ }: ChargeInvoiceDetailData): string | undefined {
  // The first promotion with a `memberInfo` decides, and later ones aren't looked at.
  const { memberType, patient: member } = promotions.find(({ memberInfo }) => memberInfo)?.memberInfo ?? {};
  // `memberType__` is set when a member is picked, so it names the level as long as no promotion
  // carries one.
  if (!memberType?.name) return memberType__;
  // Without a name there is nothing to put before the level, so the level stands alone even for
  // another person's card.
  const isForeign = !!member?.name && member.id !== patient?.id;
  return isForeign ? `${member.name}的${memberType.name}` : memberType.name;
}

/** Whether any discount could still be used. */
export function hasAvailableDiscount(sheet: ChargeInvoiceDetailData): boolean {
  // The tests differ by kind: coupons, gifts and discounts need the code `canUsed`, cards need a
  // deduction that is left, and points need a cap above 0.
  const { couponPromotions = [], promotions = [], giftRulePromotions = [], patientCardPromotions = [] } = sheet;
  return (
    [...couponPromotions, ...giftRulePromotions].some(({ isCanBeUsed }) => isCanBeUsed === canUsed) ||
    promotions.some(({ isCannotBeUsed }) => isCannotBeUsed === canUsed) ||
    patientCardPromotions.some(({ deductItems }) => deductItems?.some((one) => one.availableDeductTotalCount)) ||
    !!sheet.patientPointsInfo?.maxDeductionPrice
  );
}

export function filterPromotionName(promotions: readonly Promotion[] = []) {
  // A checked discount that takes nothing off isn't named, since it had no effect on the price.
  const applied = promotions.filter(
    ({ checked, discountPrice, isCannotBeUsed }) => checked && discountPrice && isCannotBeUsed !== cannotUsed,
  );
  return {
    promotionNames: applied.map(({ name = "" }) => name),
    isCanPromotion: promotions.some(({ isCannotBeUsed }) => isCannotBeUsed === canUsed),
  };
}

/**
 * Gifts are named by the check alone, without looking at an amount. They also count as available
 * unless the code is `cannotUsed`, so a missing code is enough here, but not for discounts.
 */
export function filterGiftRulePromotionName(promotions: readonly GiftPromotion[] = []) {
  return {
    giftNames: promotions.filter(({ checked }) => checked).map(({ name = "" }) => name),
    isCanGift: promotions.some(({ isCanBeUsed }) => isCanBeUsed !== cannotUsed),
  };
}

/** The number of coupons used. Paid sheets may only have `totalCount`. */
export const couponsUsed = ({ currentCount, totalCount = 0 }: CouponPromotion): number => currentCount || totalCount;

export function filterCouponPromotionName(promotions: readonly CouponPromotion[] = []) {
  const applied = promotions.filter(({ checked }) => checked);
  // A `currentCount` of 0 is treated like a missing one and gives way to `totalCount`.
  return { couponNames: applied.map((coupon) => `${coupon.name ?? ""}  (${couponsUsed(coupon)}张)`) };
}

/** The number of points that the deducted amount costs. */
export const pointsUsed = ({ checkedDeductionPrice = 0, pointsDeductionRat = 0 }: PatientPointsInfo): number =>
  Math.round(checkedDeductionPrice * pointsDeductionRat);

/**
 * Only the exact code counts, so an item without a code can't be deducted.
 */
export const canDeduct = ({ isCanDeduct }: DeductItem): boolean => isCanDeduct === canUsed;

/** Whether the card can pay for anything on the sheet. */
export const canUseCard = ({ isOutOfUseRangeCard, deductItems = [] }: PatientCardPromotion): boolean =>
  !isOutOfUseRangeCard && deductItems.some(canDeduct);
