/*
 * Checks how choices are written into a sheet's promotions, and how the registration fee's share
 * is picked out of them. Both tests build their sheets from plain JSON through the mapper, because
 * the marking code tells gift promotions apart by their class.
 */
import { expect, test } from "vitest";
import { KivMap, Pair } from "@/base-ui/utils/collections";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { ChargeSourceFormType } from "../data/charge-codes";
import { ChargeInvoiceDetailData } from "../data/charge-records";
import { CouponPromotion, PatientPointsInfo } from "../data/promotion-records";
import { filterRegistrationPromotions, updatePromotions } from "./promotion-choices";

const offers = {
  promotions: [{ id: "1", checked: true }, { id: "2" }, { id: "3" }],
  giftRulePromotions: [{ id: "4", checked: true, expectedChecked: true }, { id: "5" }],
  couponPromotions: [{ id: "6", currentCount: 1 }, { id: "7" }],
  patientPointsInfo: { totalPoints: 300, checked: false },
};
const sheetOf = (json: object) => JsonMapper.deserialize(ChargeInvoiceDetailData, json);

test("a choice in one kind of promotions doesn't change the others", () => {
  const sheet = sheetOf(offers);
  updatePromotions(sheet, {});
  // Without any member in the choice nothing is written, so ids 1 and 4 stay checked.
  expect(sheet).toMatchObject(offers);

  // Another object than the sheet's coupon, with the same id. The map has to find it by its own
  // key rule, not by identity.
  const coupon = Object.assign(new CouponPromotion(), { id: "7" });
  // Positions count from 0: [0, 2] checks ids 1 and 3, and [1] moves the gift choice from id 4 to
  // id 5. Coupon 6 isn't in the map and keeps its count of 1.
  updatePromotions(sheet, {
    selectPromotions: [0, 2],
    selectGiftPromotions: [1],
    selectCouponPromotions: new KivMap([[coupon, new Pair(true, 2)]]),
    selectMemberPointPromotion: Object.assign(new PatientPointsInfo(), { totalPoints: 300, checked: true }),
  });
  expect(sheet).toMatchObject({
    promotions: [{ checked: true }, { checked: false }, { checked: true }],
    giftRulePromotions: [
      { checked: false, expectedChecked: false },
      { checked: true, expectedChecked: true },
    ],
    couponPromotions: [{ currentCount: 1 }, { expectedChecked: true, currentCount: 2 }],
    patientPointsInfo: { checked: true },
  });
  expect(sheet.promotions![0]).not.toHaveProperty("expectedChecked");
});

test("the registration fee has its own share of the promotions", () => {
  const productItems = [{ id: "fee", discountPrice: -2 }, { id: "1" }, { name: "without id" }];
  const promotions = [{ discountPrice: -5, productItems }, {}];
  const registration = (id: string) => ({
    sourceFormType: ChargeSourceFormType.registration,
    chargeFormItems: [{ id }],
  });
  // The last registration form counts, so "fee" is looked for and not "1".
  const sheet = sheetOf({ promotions, chargeForms: [registration("1"), registration("fee")] });
  expect(filterRegistrationPromotions(sheet)).toMatchObject([
    { discountPrice: -5, productItems: [productItems[0]] },
    { discountPrice: 0 },
  ]);
  // The filter shortens a copy, so the sheet's own promotion still has its three products.
  expect(sheet.promotions![0]!.productItems).toHaveLength(3);
  // Without a registration form the id looked for is undefined, which equals the missing id of the
  // third product.
  expect(filterRegistrationPromotions(sheetOf({ promotions }))[0]!.productItems).toMatchObject([productItems[2]]);
});
