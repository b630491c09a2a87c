/*
 * Checks the sums and flags that a sheet derives from its promotions, cards and points. Each case
 * deserializes a sheet from JSON and reads its computed members, where unchosen entries must add
 * nothing to a sum.
 */
import { expect, test } from "vitest";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { ChargeInvoiceDetailData } from "./charge-records";

const sheetOf = (json: object) => JsonMapper.deserialize(ChargeInvoiceDetailData, json);

test("only chosen promotions reduce the price", () => {
  const promotions = [
    { checked: true, discountPrice: 0.1 },
    { checked: true, discountPrice: 0.2 },
    { checked: true },
    { discountPrice: 5 },
  ];
  // The exact comparison needs decimal addition, as plain floating point gives 0.30000000000000004
  // for 0.1 + 0.2.
  expect(sheetOf({ promotions }).promotionsTotalPrice).toBe(0.3);
  expect(sheetOf({}).promotionsTotalPrice).toBe(0);
  expect(sheetOf({}).computedDiscountPricce(promotions)).toBe(0.3);
});

/**
 * The first service is never chosen, so service(true) shows that one chosen service is enough for
 * its card.
 */
const service = (checked: boolean) => ({ deductItems: [{ checked: false }, { checked }] });
const card = { name: "理疗卡", checked: true, totalDeductPrice: -20 };

// A chosen card's amount counts even if none of its services is chosen. The last flag needs a
// chosen card with services but none selected, so an empty deductItems leaves it false.
test.each([
  [[], 0, [], false],
  [[{ ...card, ...service(true) }], -20, ["理疗卡"], false],
  [[{ ...card, ...service(false) }], -20, [], true],
  [[{ ...card, deductItems: [] }], -20, [], false],
  [[{ ...card, checked: false, ...service(true) }], 0, [], false],
])("cards %j deduct %d yuan, by services of %j", (patientCardPromotions, total, names, hasUnchosen) => {
  const info = sheetOf({ patientCardPromotions }).computedTotalDeductPrice;
  expect(info).toEqual({ totalDeductPrice: total, serviceDeductName: names, isExistService: hasUnchosen });
});

// The flag depends on usable goods, chosen or not, while names and total need checked.
test.each([
  [[], false, [], 0],
  [[{ isCanBeUsed: 1, goodsName: "艾条", totalDeductPrice: 3 }], true, [], 0],
  [[{ isCanBeUsed: 0 }], false, [], 0],
  [[{ isCanBeUsed: 1, checked: true, goodsName: "艾条", totalDeductPrice: 3 }], true, ["艾条"], 3],
])("points for goods: %j", (patientPointDeductProductPromotions, hasPointDeduct, names, total) => {
  expect(sheetOf({ patientPointDeductProductPromotions }).computedPointDeductProductInfo).toEqual({
    hasPointDeduct,
    pointDeductProductName: names,
    pointTotalDeductPrice: total,
  });
});
