/*
 * Writes the choices among a sheet's promotions into the sheet, and extracts what concerns the
 * registration fee. Updating passes each list to a marking function that changes its entries in
 * place, while the record of points is replaced as a whole. The extraction leaves the sheet alone
 * and returns copies.
 */
import type { KivMap, Pair } from "@/base-ui/utils/collections";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { ChargeSourceFormType } from "../data/charge-codes";
import type { ChargeInvoiceDetailData } from "../data/charge-records";
import { type CouponPromotion, GiftPromotion, PatientPointsInfo, Promotion } from "../data/promotion-records";

/** Whether to use the coupons of a kind, and how many. */
export type CouponChoices = KivMap<CouponPromotion, Pair<boolean, number>>;

/** The cashier's choices in the panel of promotions. Missing members keep the former choice. */
export interface PromotionChoice {
  /** positions in the sheet's list */
  selectPromotions?: readonly number[];
  /**
   * An empty list unchecks all gifts, unlike a missing one.
   */
  selectGiftPromotions?: readonly number[];
  /**
   * Coupons that aren't in the map keep their mark and count.
   */
  selectCouponPromotions?: CouponChoices;
  selectMemberPointPromotion?: PatientPointsInfo;
}

/**
 * `selects` is the complete choice: positions that aren't in it are unchecked. With
 * `updateCheckFlag`, `expectedChecked` is left alone. Without it, [1] for two gifts sets both
 * fields to false on the first and to true on the second.
 */
export function markPromotionsCheckStatus(
  promotions: readonly (Promotion | GiftPromotion)[] | undefined,
  selects: readonly number[] | undefined,
  updateCheckFlag = false,
): void {
  if (!selects) return;
  promotions?.forEach((promotion, index) => {
    promotion.checked = selects.includes(index);
    if (!updateCheckFlag && promotion instanceof GiftPromotion) promotion.expectedChecked = promotion.checked;
  });
}

export function markCouponPromotionCheckStatus(
  promotions: readonly CouponPromotion[] | undefined,
  selects: CouponChoices | undefined,
): void {
  for (const promotion of promotions ?? []) {
    const choice = selects?.get(promotion);
    // Only a missing entry is skipped. A pair of false and 0 is an object, so it gets through and
    // is written.
    if (!choice) continue;
    promotion.expectedChecked = choice.first;
    promotion.currentCount = choice.second;
  }
}

export function updatePromotions(chargeSheet: ChargeInvoiceDetailData, choice: PromotionChoice): void {
  markPromotionsCheckStatus(chargeSheet.promotions, choice.selectPromotions, true);
  markPromotionsCheckStatus(chargeSheet.giftRulePromotions, choice.selectGiftPromotions);
  markCouponPromotionCheckStatus(chargeSheet.couponPromotions, choice.selectCouponPromotions);
  const points = choice.selectMemberPointPromotion;
  if (points) chargeSheet.patientPointsInfo = JsonMapper.deserialize(PatientPointsInfo, points);
}

/** The sheet's promotions, limited to what they take off the registration fee. */
export function filterRegistrationPromotions(detail: ChargeInvoiceDetailData): Promotion[] {
  const form = detail.getFilterChargeForm(ChargeSourceFormType.registration)?.at(-1);
  // The first line of the last registration form stands for the fee. Without one this is
  // undefined, and the filter below keeps just the products that have no id.
  const registrationId = form?.chargeFormItems?.[0]?.id;
  return (detail.promotions ?? []).map((promotion) => {
    const copy = JsonMapper.deserialize(Promotion, promotion);
    copy.discountPrice ??= 0;
    copy.productItems = copy.productItems?.filter(({ id }) => id === registrationId);
    return copy;
  });
}
