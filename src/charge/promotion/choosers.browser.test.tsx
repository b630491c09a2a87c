/*
 * Runs the choosers in a real page: each test builds a sheet from JSON, opens a chooser through
 * `PromotionChooseView`, taps by visible text and checks the answer or the drawn text. The opening
 * call returns a promise that settles when the panel closes, so it is kept first and awaited after
 * the taps.
 */
import { drawNavigator } from "@testing/draw-navigator";
import { tap, tapLabel } from "@testing/user";
import { beforeEach, expect, test } from "vitest";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { ChargeInvoiceDetailData } from "../data/charge-records";
import { PromotionChooseView } from "./promotion-choose-view";

/**
 * Drawn anew before each test, so no open panel carries over.
 */
let screen: HTMLElement;
beforeEach(() => {
  screen = drawNavigator();
});

const sheetOf = (json: object) => JsonMapper.deserialize(ChargeInvoiceDetailData, json);

test("points that stay as they were need no new prices", async () => {
  const patientPointsInfo = { totalPoints: 1000, pointsDeductionRat: 100, maxDeductionPrice: 8 };
  const options = { detailData: sheetOf({ patientPointsInfo }), displayOnly: false };
  const unchanged = PromotionChooseView.memberPointPromotion(options);
  await tap("确定");
  expect(await unchanged).toBeUndefined();

  const used = PromotionChooseView.memberPointPromotion(options);
  await tap("使用积分抵扣");
  await tap("确定");
  // The expected 8 is `maxDeductionPrice`, the upper limit given above.
  expect(await used).toMatchObject({ ...patientPointsInfo, checked: true, checkedDeductionPrice: 8 });
  // The choice has to come back in the answer alone; the sheet passed in stays unchanged.
  expect(options.detailData.patientPointsInfo?.checked).toBeUndefined();
});

test("discounts are answered by their place, and a paid bill shows the used ones only", async () => {
  const promotions = [
    { id: "a", name: "9折", checked: true, isCannotBeUsed: 1 },
    { id: "b", name: "8折", isCannotBeUsed: 0 },
    { id: "c", name: "7折", isCannotBeUsed: 1 },
  ];
  const detailData = sheetOf({ promotions });
  const chosen = PromotionChooseView.promotionShow({ detailData, displayOnly: false });
  await tap("8折");
  await tap("7折");
  await tap("确定");
  // Place 0 was checked from the start and place 2 was tapped. The tap on "8折" has no effect, as
  // `isCannotBeUsed: 0` marks an offer that can't be chosen here, and 1 one that can.
  expect(await chosen).toEqual([0, 2]);

  const shown = PromotionChooseView.promotionShow({ detailData, displayOnly: true });
  await expect.poll(() => screen.textContent).toBe("折扣优惠9折");
  await tapLabel("关闭");
  expect(await shown).toBeUndefined();
});

test("a coupon tells what it takes off each line", async () => {
  const productItems = [
    { id: "1", name: "推拿", discountPrice: -6 },
    { id: "2", name: "艾灸", discountPrice: -4 },
  ];
  const detailData = sheetOf({ couponPromotions: [{ id: "a", name: "满百减十", checked: true, productItems }] });
  // Not awaited, because the panel stays open to the end of the test.
  void PromotionChooseView.couponPromotionShow({ detailData, displayOnly: true });
  await tap("详情");
  await expect.poll(() => screen.textContent).toContain("满百减十推拿−6.00艾灸−4.00我知道了");
});
