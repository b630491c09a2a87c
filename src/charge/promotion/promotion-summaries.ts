import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import { ChargePromotionUseType } from "../data/charge-codes";
import type { ChargeInvoiceDetailData } from "../data/charge-records";
import type {
  CouponPromotion,
  DeductItem,
  GiftPromotion,
  PatientCardPromotion,
  Promotion,
} from "../data/promotion-records";

const { canUsed, cannotUsed } = ChargePromotionUseType;

/** What an offer takes off, or a bill adds. */
export const signedAmount = (amount = 0): string => (amount < 0 ? "−" : "") + KIVUtils.formatPrice(Math.abs(amount));

/** The level of the member whose card is used; of somebody else's with the name. */
export function memberTextOf({ promotions = [], patient }: ChargeInvoiceDetailData): string | undefined {
  const { memberType, patient: member } = promotions.find(({ memberInfo }) => memberInfo)?.memberInfo ?? {};
  const isForeign = !!member?.name && member.id !== patient?.id;
  return memberType?.name && (isForeign ? `${member.name}的${memberType.name}` : memberType.name);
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

/** With how many of each are used; a sheet that can't change any more tells how many there were. */
export function filterCouponPromotionName(promotions: readonly CouponPromotion[] = [], canModify: boolean) {
  const applied = promotions.filter(({ checked }) => checked);
  return {
    couponNames: applied.map(({ name = "", currentCount = 0, totalCount = 0 }) => {
      return `${name}  (${canModify ? currentCount : totalCount}张)`;
    }),
  };
}

export const canDeduct = ({ isCanDeduct }: DeductItem): boolean => isCanDeduct === canUsed;

/** Whether it can pay for anything on the sheet. */
export const canUseCard = ({ isOutOfUseRangeCard, deductItems = [] }: PatientCardPromotion): boolean =>
  !isOutOfUseRangeCard && deductItems.some(canDeduct);
