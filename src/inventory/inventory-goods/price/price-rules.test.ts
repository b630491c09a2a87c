/*
 * Checks the price rules and the member price functions without any user interface. The rules
 * depend on the clinic that is signed in, so most tests sign in first and then build the rules
 * from a few goods fields. The expected messages and hints pin down the exact limits, including
 * how they are rounded.
 */
import { signInAs, signOut } from "@testing/sign-in";
import { resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test } from "vitest";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { MemberPriceDiscountType } from "@/data/goods/goods-codes";
import { GoodsInfo } from "@/data/goods/goods-info";
import { GoodsSubType, GoodsType } from "@/data/goods/goods-types";
import { userCenter } from "@/user-center/user-center";
import { GoodsPriceUtils } from "./goods-price-utils";
import { faultOf, memberEntries, priceForLevel, takeTypedValue } from "./member-prices";
import { SalePriceRules } from "./sale-price-rules";

beforeEach(resetHost);
afterEach(signOut);

/**
 * With a chain price of 18.6 a branch may go from 80 % to 120 %, which is 14.88 to 22.32. For a
 * piece at 1 the upper limit is 1.2.
 */
const tablets = { packagePrice: 18.6, chainPackagePrice: 18.6, chainPiecePrice: 1, pieceNum: 20 };
/**
 * The undefined package price overrides the one from tablets when both are spread, so only the
 * piece price is left.
 */
const herb = { type: GoodsType.medicine, subType: GoodsSubType.medicineChinese, packagePrice: undefined };
const rulesOf = (fields: object = {}) =>
  new SalePriceRules(JsonMapper.deserialize(GoodsInfo, { ...tablets, ...fields }));

/**
 * Returns the configuration that the rules read, so a test can alter it after signing in.
 */
async function workAt(clinic: "riverside" | "headOffice" | "single") {
  await signInAs(clinic === "single" ? "travellingDoctor" : "manager", clinic);
  return (await userCenter.getInventoryChainConfig())!;
}

// The values lie on a limit or just past it. The piece price of 5 passes while dismounting is off
// and fails once it is on. Neither the range nor the limit of seven digits applies to the head
// office.
test.each([
  ["riverside", { packagePrice: 14.88 }, undefined],
  ["riverside", { packagePrice: 14.87 }, "零售价不能低于最低售价 (￥14.88)"],
  ["riverside", { packagePrice: 22.33 }, "零售价不能高于最高售价 (￥22.32)"],
  ["riverside", { packagePrice: 10_000_000 }, "零售价最多7位数"],
  ["riverside", { piecePrice: 5 }, undefined],
  ["riverside", { piecePrice: 5, dismounting: 1 }, "拆零价不能高于最高售价 (￥1.2)"],
  ["riverside", { ...herb, piecePrice: 1.1 }, undefined],
  ["headOffice", { packagePrice: 10_000_000 }, undefined],
  ["headOffice", { packagePrice: undefined }, "输入零售价"],
  ["single", { packagePrice: 99 }, undefined],
] as const)("%s sets %o", async (clinic, fields, message) => {
  await workAt(clinic);
  expect(rulesOf(fields).validate().message).toBe(message);
});

test("a price below the cost is refused, and a head office is told who paid it", async () => {
  const cost = { packageCostPrice: 19, clinicName: "滨江" };
  await workAt("riverside");
  // 18.6 is below 19, while the next line shows that a price equal to the cost is allowed.
  expect(rulesOf().validate(cost).message).toBe("销售价低于进价（￥19）");
  expect(rulesOf({ packagePrice: 19 }).validate(cost).validate).toBe(true);
  await workAt("headOffice");
  // The herb's package price of 20 is above the cost, so it is the piece price of 1 that gets it
  // refused.
  expect(rulesOf({ ...herb, packagePrice: 20, piecePrice: 1 }).validate(cost).message).toBe(
    "销售价低于进价（￥19，滨江）",
  );
});

test("the piece price that follows from an allowed package price is allowed too", async () => {
  await workAt("riverside");
  const pills = { packagePrice: 7.8, chainPackagePrice: 6.5, chainPiecePrice: 0.54, pieceNum: 12, dismounting: 1 };
  // The package price of 7.8 is just allowed, being 6.5 × 1.2. Dividing it by 12 gives 0.65, which
  // exceeds the piece limit of 0.54 × 1.2 = 0.648, so the result is lowered to 0.64.
  expect(rulesOf(pills).derivedPiecePrice()).toBe(0.64);
  expect(rulesOf({ ...pills, piecePrice: 0.64 }).validate().validate).toBe(true);
  // 12 is beyond the package range, so the piece price isn't lowered: 12 / 12 is 1.
  expect(rulesOf({ ...pills, packagePrice: 12 }).derivedPiecePrice()).toBe(1);
});

test("if the insurance requires a price, only goods that it never pays for can be free", async () => {
  // Changes the configuration in place, before any rules are built from it.
  (await workAt("headOffice")).chainReview!.chainExternalFlag = 0x80;
  const free = { packagePrice: 0, shebao: { nationalCode: "X1" } };
  expect(rulesOf(free).validate().message).toBe("医保要求售价必填且不能0");
  expect(rulesOf({ ...free, shebaoPayMode: 2 }).validate().validate).toBe(true);
});

test("a branch sees the chain's range or that it has none, a head office the range of what it types", async () => {
  const config = await workAt("riverside");
  expect(rulesOf({ packagePrice: 10 })).toMatchObject({ packagePriceHint: "范围 14.88 - 22.32", showTax: false });
  // The limits are rounded inwards, so that a price on the hint's edge is within the range: 0.424
  // becomes 0.43 and 0.636 becomes 0.63.
  expect(rulesOf({ chainPiecePrice: 0.53 }).piecePriceHint).toBe("范围 0.43 - 0.63");
  expect([rulesOf().isPriceEditable, rulesOf({ v2DisableStatus: 20 }).isPriceEditable]).toEqual([true, false]);
  // From here on the branch may not set prices, so the hint gives the reason instead of a range.
  config.subClinicPrice!.subSetPriceAllClinics = 0;
  expect(rulesOf()).toMatchObject({ packagePriceHint: "不支持门店自主定价", isPriceEditable: false });
  await workAt("headOffice");
  // The range follows the typed price of 10, not the chain price of 18.6. Without a piece price
  // there is no hint for it.
  expect(rulesOf({ packagePrice: 10 })).toMatchObject({ packagePriceHint: "范围 8.00 - 12.00", piecePriceHint: "" });
  // the same as its branches see: from the price of a piece as it is stored
  expect(rulesOf({ piecePrice: 0.53, dismounting: 1 }).piecePriceHint).toBe("范围 0.43 - 0.63");
});

test("prices are shown with two to four decimals", () => {
  const shown = [12, 12.5, 12.345, 12.34565].map((price) =>
    GoodsPriceUtils.inventoryMedicineBaseInfoPriceWithRMB({ price }),
  );
  // Zeros are added up to two decimals, and anything past the fourth is rounded.
  expect(shown).toEqual(["¥12.00", "¥12.50", "¥12.345", "¥12.3457"]);
});

const { Discount, SpecialPrice } = MemberPriceDiscountType;

// The retail price is 25 throughout. Typing "85" is stored as 8.5 times the price, and only
// faultOf refuses it. A lone "." is no number, so it counts as no entry.
test.each([
  [Discount, "8.5", 0.85, 21.25, undefined],
  [Discount, "", undefined, 0, "请输入折扣"],
  [Discount, "85", 8.5, 212.5, "不能超过10折"],
  [SpecialPrice, "18.8", 18.8, 18.8, undefined],
  [SpecialPrice, ".", undefined, undefined, "请输入特价"],
])("a member price of kind %i typed as '%s'", (discountType, text, discountValue, packagePrice, fault) => {
  // Starts with a value that no row expects, so the last check can tell whether the entry is a
  // copy.
  const own = { memberTypeId: "gold", discountType, discountValue: 0.5 };
  const entry = memberEntries([{ id: "gold" }], [own])[0]!;
  takeTypedValue(entry, text, 25);
  expect([entry.discountValue, entry.packagePrice, faultOf(entry, 25)]).toEqual([discountValue, packagePrice, fault]);
  expect(own.discountValue).toBe(0.5);
});

test("a branch's own member price counts there, a head office's at the head office", async () => {
  // The first price has ownType 1 and a discountValue of 0.8, the second has 0 and 0.9. The head
  // office must get the first, a branch the second.
  const prices = [1, 0].map((ownType) => ({ memberTypeId: "gold", ownType, discountValue: 0.9 - ownType / 10 }));
  await workAt("riverside");
  expect(priceForLevel(prices, "gold")).toBe(prices[1]);
  await workAt("headOffice");
  expect(priceForLevel(prices, "gold")).toBe(prices[0]);
});
