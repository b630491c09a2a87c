/*
 * Checks the functions behind the offer panels and the texts on the sheet: which coupons and
 * points are chosen at first, which coupon counts are refused, and how the chosen offers and the
 * member's card are named. Each test builds its records from short JSON that holds just the fields
 * it is about, calls the functions directly and compares the results, without showing a panel.
 */
import { expect, test } from "vitest";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { ChargeInvoiceDetailData } from "../data/charge-records";
import { SelectMemberInfo } from "../data/select-member-info";
import { couponFault, initialCouponChoices, toggleCoupon } from "./coupon-chooser";
import { initialPoints } from "./points-chooser";
import {
  filterCouponPromotionName,
  filterPromotionName,
  hasAvailableDiscount,
  memberTextOf,
} from "./promotion-summaries";

const sheetOf = (json: object) => JsonMapper.deserialize(ChargeInvoiceDetailData, json);
/**
 * The `!` holds because the list was passed in the line itself.
 */
const couponsOf = (...couponPromotions: object[]) => sheetOf({ couponPromotions }).couponPromotions!;

test("a coupon begins with the cashier's choice, and one kind is used at a time", () => {
  const coupons = couponsOf(
    { id: "unusable", isCanBeUsed: 0, checked: true },
    { id: "refused", isCanBeUsed: 1, checked: true, expectedChecked: false, currentCount: 2 },
    { id: "chosen", isCanBeUsed: 1, checked: true, currentCount: 1 },
  );
  // A choice is a pair whose `first` tells whether the coupon is chosen. The result follows the
  // order of `coupons`, not the order of choosing.
  const chosenOf = (choices: ReturnType<typeof initialCouponChoices>) =>
    coupons.filter((coupon) => choices.get(coupon)?.first).map(({ id }) => id);

  let choices = initialCouponChoices(coupons);
  // "unusable" drops out though it is checked, and "refused" does because `expectedChecked: false`
  // outweighs `checked`.
  expect(chosenOf(choices)).toEqual(["chosen"]);
  choices = toggleCoupon(choices, coupons[1]!);
  // Choosing "refused" has replaced "chosen" instead of joining it.
  expect(chosenOf(choices)).toEqual(["refused"]);
  // a calculation brings records of its own
  const [again] = couponsOf({ id: "refused" });
  // After a toggle with the new record of the same id, none of the earlier records is chosen any
  // more.
  expect(chosenOf(toggleCoupon(choices, again!))).toEqual([]);
});

test("more coupons than there are, and less than one, can't be used", () => {
  // `count` plays the entered number, because the first choice takes it from `currentCount`.
  const faultOf = (count: number, limits: object, isChosen = true) => {
    const coupons = couponsOf({
      id: "1",
      name: "代金券",
      isCanBeUsed: 1,
      checked: isChosen,
      currentCount: count,
      ...limits,
    });
    return couponFault(coupons, initialCouponChoices(coupons));
  };
  // The smaller of the two numbers is the limit: 2 passes and 3 fails, although 3 are available.
  const limits = { availableCount: 3, totalCount: 2 };
  expect(faultOf(2, limits)).toBeUndefined();
  expect(faultOf(3, limits)).toBe("代金券最多可以使用2张");
  // Without either number there is no upper limit.
  expect(faultOf(9, {})).toBeUndefined();
  expect(faultOf(0, limits)).toBe("代金券使用张数至少1张");
  expect(faultOf(Number.NaN, limits)).toBe("代金券使用张数至少1张");
  // A count of 0 is no fault as long as the coupon isn't chosen.
  expect(faultOf(0, limits, false)).toBeUndefined();
});

test("points pay for as much as they can until somebody says otherwise", () => {
  const points = { totalPoints: 1000, pointsDeductionRat: 100, maxDeductionPrice: 8 };
  // 1000 points at 100 per yuan are worth 10 yuan, but the cap of 8 is smaller.
  expect(initialPoints(points)).toEqual({ checked: false, checkedDeductionPrice: 8 });
  // At 300 points per yuan they are worth about 3.33, which is below the cap. The amount isn't
  // rounded here.
  expect(initialPoints({ ...points, pointsDeductionRat: 300 }).checkedDeductionPrice).toBe(1000 / 300);
  expect(initialPoints({ ...points, checked: true, checkedDeductionPrice: 2 })).toEqual({
    checked: true,
    checkedDeductionPrice: 2,
  });
});

test("the sheet names what was chosen", () => {
  const sheet = sheetOf({
    patient: { id: "1" },
    promotions: [
      { name: "金卡折扣", checked: true, discountPrice: 0, isCannotBeUsed: 1 },
      { name: "9折", checked: true, discountPrice: -3, isCannotBeUsed: 1 },
      { name: "8折", checked: true, discountPrice: -3, isCannotBeUsed: 0 },
    ],
    couponPromotions: [
      { name: "代金券", checked: true, currentCount: 1, totalCount: 3 },
      { name: "体验券", checked: true, totalCount: 2 },
      { name: "理疗券" },
    ],
  });
  // "金卡折扣" is left out because it takes nothing off, and "8折" because its code is 0, so just "9折"
  // remains.
  expect(filterPromotionName(sheet.promotions)).toEqual({ promotionNames: ["9折"], isCanPromotion: true });
  // "体验券" has no `currentCount`, so its `totalCount` is shown, while "代金券" shows 1 and not 3.
  expect(filterCouponPromotionName(sheet.couponPromotions).couponNames).toEqual(["代金券  (1张)", "体验券  (2张)"]);

  // The first promotion has no `memberInfo`, so the search has to go on to the second.
  const withMember = (id: string) =>
    memberTextOf(
      sheetOf({
        patient: { id: "1" },
        promotions: [{}, { memberInfo: { patient: { id, name: "孙国强" }, memberType: { name: "金卡" } } }],
      }),
    );
  // The sheet's patient has id 1. A card with that id shows the level alone, and one with id 2
  // also names its owner.
  expect([memberTextOf(sheet), withMember("1"), withMember("2")]).toEqual([undefined, "金卡", "孙国强的金卡"]);
});

test("a chosen member's card counts, though the sheet was priced without any before", () => {
  const sheet = sheetOf({ useMemberFlag: 0, patient: { id: "1" } });
  SelectMemberInfo.updateChargeDetail(sheet, { id: "2", memberType: "银卡" });
  expect(sheet).toMatchObject({ memberId: "2", useMemberFlag: 1 });
  expect(memberTextOf(sheet)).toBe("银卡");
  // for another patient, the service decides again
  SelectMemberInfo.updateChargeDetail(sheet, {});
  // An empty member clears all three fields, so the flag goes back to undefined and not to 0.
  expect([sheet.memberId, sheet.useMemberFlag, memberTextOf(sheet)]).toEqual([undefined, undefined, undefined]);
});

test("the hint about discounts is only shown while one could lower the price", () => {
  // Every offer here is present but has nothing left to give, which shows that presence alone
  // isn't enough.
  const useless = {
    couponPromotions: [{ isCanBeUsed: 0 }],
    patientCardPromotions: [{ deductItems: [{ availableDeductTotalCount: 0 }] }],
    patientPointsInfo: { maxDeductionPrice: 0 },
  };
  // The spread replaces whole fields of `useless`, so each case below has a single offer that is
  // worth something.
  const worth = (offers: object) => hasAvailableDiscount(sheetOf({ ...useless, ...offers }));
  expect(worth({})).toBe(false);
  expect(worth({ promotions: [{ isCannotBeUsed: 1 }] })).toBe(true);
  expect(worth({ patientCardPromotions: [{ deductItems: [{ availableDeductTotalCount: 2 }] }] })).toBe(true);
  expect(worth({ patientPointsInfo: { maxDeductionPrice: 3 } })).toBe(true);
});
