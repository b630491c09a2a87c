import { KIVUtils } from "@/base-ui/utils/kiv-utils";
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

/** What an offer takes off, or a bill adds. */
export const signedAmount = (amount = 0): string => (amount < 0 ? "−" : "") + KIVUtils.formatPrice(Math.abs(amount));

/** The level of the member whose card is used; of somebody else's with the name. */
export function memberTextOf({ promotions = [], patient, memberType__ }: ChargeInvoiceDetailData): string | undefined {
  const { memberType, patient: member } = promotions.find(({ memberInfo }) => memberInfo)?.memberInfo ?? {};
  if (!memberType?.name) return memberType__;
  const isForeign = !!member?.name && member.id !== patient?.id;
  return isForeign ? `${member.name}的${memberType.name}` : memberType.name;
}

/** Whether anything could still lower the price. */
export function hasAvailableDiscount(sheet: ChargeInvoiceDetailData): boolean {
  const { couponPromotions = [], promotions = [], giftRulePromotions = [], patientCardPromotions = [] } = sheet;
  return (
    [...couponPromotions, ...giftRulePromotions].some(({ isCanBeUsed }) => isCanBeUsed === canUsed) ||
    promotions.some(({ isCannotBeUsed }) => isCannotBeUsed === canUsed) ||
    patientCardPromotions.some(({ deductItems }) => deductItems?.some((one) => one.availableDeductTotalCount)) ||
    !!sheet.patientPointsInfo?.maxDeductionPrice
  );
}

export function filterPromotionName(promotions: readonly Promotion[] = []) {
  const applied = promotions.filter(
    ({ checked, discountPrice, isCannotBeUsed }) => checked && discountPrice && isCannotBeUsed !== cannotUsed,
  );
  return {
    promotionNames: applied.map(({ name = "" }) => name),
    isCanPromotion: promotions.some(({ isCannotBeUsed }) => isCannotBeUsed === canUsed),
  };
}

export function filterGiftRulePromotionName(promotions: readonly GiftPromotion[] = []) {
  return {
    giftNames: promotions.filter(({ checked }) => checked).map(({ name = "" }) => name),
    isCanGift: promotions.some(({ isCanBeUsed }) => isCanBeUsed !== cannotUsed),
  };
}

/** How many are used. A sheet that is paid may tell no other count than this one. */
export const couponsUsed = ({ currentCount, totalCount = 0 }: CouponPromotion): number => currentCount || totalCount;

export function filterCouponPromotionName(promotions: readonly CouponPromotion[] = []) {
  const applied = promotions.filter(({ checked }) => checked);
  return { couponNames: applied.map((coupon) => `${coupon.name ?? ""}  (${couponsUsed(coupon)}张)`) };
}

/** What the deducted amount takes of the member's points. */
export const pointsUsed = ({ checkedDeductionPrice = 0, pointsDeductionRat = 0 }: PatientPointsInfo): number =>
  Math.round(checkedDeductionPrice * pointsDeductionRat);

export const canDeduct = ({ isCanDeduct }: DeductItem): boolean => isCanDeduct === canUsed;

/** Whether it can pay for anything on the sheet. */
export const canUseCard = ({ isOutOfUseRangeCard, deductItems = [] }: PatientCardPromotion): boolean =>
  !isOutOfUseRangeCard && deductItems.some(canDeduct);
