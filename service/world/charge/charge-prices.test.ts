/*
 * Tests how a charge sheet is priced, from the goods' own prices through member rates, bargains,
 * coupons, points and cards to the amount left to pay. `line` and `form` build what a device would
 * send, `priced` turns that into a sheet without booking a payment, and `cash` pays such a sheet
 * in full. Several tests feed a priced form or its offers into another new sale, to see that what
 * was agreed survives later changes. One test goes on to pay and refund, because offers are
 * redeemed with the payment and not with the pricing. The last test checks the rounding function
 * on its own.
 */
import { beforeEach, expect, test } from "vitest";
import {
  ChargeInvoiceType,
  ChargeRoundingType,
  ChargeSourceFormType,
  PayMethod,
} from "../../../src/charge/data/charge-codes";
import { createService } from "../../app";
import type { Json } from "../../http";
import { type GoodsKey, goodsId } from "../goods/example-goods";
import { examplePatients, type PatientKey } from "../patients/example-patients";
import { PatientCards } from "../patients/patient-cards";
import { Patients } from "../patients/patients";
import { exampleClinics, examplePeople } from "../people/example-people";
import { People } from "../people/people";
import type { World } from "../world";
import { Payments } from "./charge-payments";
import { roundedFee } from "./charge-prices";
import { type ChargeSheet, linesOf, needPay } from "./charge-sheets";
import { Charges } from "./charges";

/**
 * Both are unset until `beforeEach` runs, so the rows of `test.each`, which are built while the
 * file loads, can use `line` but not `priced` or `cash`.
 */
let world: World;
let charges: Charges;

beforeEach(() => {
  // A new world for each test, because paying and refunding change points, card services and
  // coupon counts that the expected numbers of other tests start from.
  world = createService({ log: () => undefined }).world;
  charges = world.store(Charges);
});

/**
 * The goods key doubles as `keyId`, so the same goods twice in a form would share one. `members`
 * comes last and can override anything here.
 */
const line = (goods: GoodsKey, unitCount: number, members: Json = {}) => ({
  keyId: goods,
  productId: goodsId(goods),
  unitCount,
  ...members,
});
/**
 * The form's type stays treatment even if it holds medicines or herbs. A test that needs another
 * type builds its form by hand, as the one for the outside pharmacy does.
 */
const form = (...chargeFormItems: Json[]) => ({ sourceFormType: ChargeSourceFormType.treatment, chargeFormItems });

/** A new sale, priced. */
function priced(patient: PatientKey | undefined, chargeForms: Json[], choices: Json = {}): ChargeSheet {
  const { clinicId, chainId } = exampleClinics.riverside;
  const buyer = patient && world.store(Patients).find(chainId, examplePatients[patient].id);
  const sheet = charges.blank(world.store(People).clinic(clinicId)!, ChargeInvoiceType.retail, buyer);
  // Without a patient the sale has no buyer, hence no member price. `choices` is spread last, so
  // it can replace the forms or the patient too.
  return charges.revised(sheet, { chargeForms, patientId: buyer?.id, ...choices });
}

/**
 * Cash needs no confirmation from outside, so `pay` settles at once and the sheet is already
 * booked when this returns.
 */
const cash = (sheet: ChargeSheet) =>
  world
    .store(Payments)
    .pay(
      sheet,
      { combinedPayItems: [{ payMode: PayMethod.payCash, amount: needPay(sheet) }], dataSignature: sheet.signature },
      world.store(People).employee(examplePeople.cashier.id)!,
    );

// massage 98, acupuncture 80, ibuprofen 18.6 a box, poria 0.08 a gram; gold members pay 85 % for treatments, 95 % for
// medicines; herbs are at 90 % for everybody
const gold = "hypertensive" as const;
test.each<[what: string, fee: number, patient: PatientKey | undefined, lines: Json[], choices?: Json]>([
  ["the clinic's prices", 214.6, undefined, [line("massage", 2), line("ibuprofen", 1)]],
  [
    "a price from the device is none",
    98,
    undefined,
    [line("massage", 1, { unitPrice: 1, totalPrice: 1, receivableFee: 1 })],
  ],
  // 0.7 × 3 is a little less than 2.1, which would make it 0.09
  ["decimals as the patient counts them", 0.1, undefined, [line("cinnamonTwig", 0.7, { doseCount: 3 })]],
  ["what the patient brings", 98, undefined, [line("massage", 1), line("ibuprofen", 9, { chargeType: 1 })]],
  ["what isn't left out", 98, undefined, [line("massage", 1), line("ibuprofen", 1, { checked: false })]],
  ["a member's price", 184.27, gold, [line("massage", 2), line("ibuprofen", 1)]],
  ["another's member card", 166.6, "worker", [line("massage", 2)], { memberId: examplePatients[gold].id }],
  ["no member card", 196, gold, [line("massage", 2)], { useMemberFlag: 0 }],
  ["the better of two discounts, once", 5.04, gold, [line("poria", 10, { doseCount: 7 })]],
  ...[0, 1].map((isCannotBeUsed): [string, number, undefined, Json[], Json] => [
    isCannotBeUsed ? "a discount that was refused" : "a discount that had fitted nothing",
    isCannotBeUsed ? 5.6 : 5.04,
    undefined,
    [line("poria", 10, { doseCount: 7 })],
    { promotions: [{ id: "discount-herbs", checked: false, isCannotBeUsed }] },
  ]),
  ["a bargained unit price, without a discount on top", 180, gold, [line("massage", 2, { expectedUnitPrice: 90 })]],
  ["a bargained total", 150, gold, [line("massage", 2, { expectedTotalPrice: 150 })]],
  ["a bargained share", 156.8, undefined, [line("massage", 2, { expectedTotalPriceRatio: 0.8 })]],
  ["a bargain on the sheet", 200, gold, [line("massage", 3)], { expectedAdjustmentFee: -49.9 }],
  ["an amount more", 259.9, gold, [line("massage", 3)], { expectedAdjustmentFee: 10 }],
  [
    "two coupons",
    316.5,
    gold,
    [line("massage", 5)],
    { couponPromotions: [{ id: "coupon-health", expectedChecked: true, currentCount: 5 }] },
  ],
  ["points", 71.5, gold, [line("massage", 1)], { patientPointsInfo: { checked: true, checkedDeductionPrice: 11.8 } }],
  [
    "more points than there are",
    352.5,
    gold,
    [line("massage", 5)],
    { patientPointsInfo: { checked: true, checkedDeductionPrice: 9999 } },
  ],
  [
    "a card's services",
    136,
    gold,
    [line("acupuncture", 8)],
    { patientCardPromotions: [{ id: "card-acupuncture", checked: true }] },
  ],
])("%s: %d yuan", (_, fee, patient, lines, choices) => {
  // `toBe` compares exactly, so a trace of binary fractions left in a sum would fail here.
  expect(needPay(priced(patient, [form(...lines)], choices))).toBe(fee);
});

test("impossible prices and coupon counts from a device don't make a sheet cheaper", () => {
  // The second line has no `productId`, so its own `unitPrice` counts: 98 + 2 = 100. For goods
  // from the catalogue, a price sent by the device is ignored.
  const fee = (unitPrice: unknown) => [form(line("massage", 1)), form({ keyId: "fee", unitCount: 1, unitPrice })];
  expect(needPay(priced(undefined, fee(2)))).toBe(100);
  for (const price of [-50, "x"]) expect(() => priced(undefined, fee(price))).toThrow("价格不正确");
  const half = { couponPromotions: [{ id: "coupon-health", expectedChecked: true, currentCount: 1.5 }] };
  // Five massages are enough for two of these coupons, so the 1 comes from cutting 1.5 down to a
  // whole number.
  expect(priced(gold, [form(line("massage", 5))], half).offers.couponPromotions[0].currentCount).toBe(1);
});

test("lines add up to what is paid, to the cent", () => {
  const lines = [line("swabs", 1), line("mask", 1), line("ibuprofen", 1)];
  // they add up to 30.1
  for (const wanted of [10, 0.01, 0, 29.99]) {
    // The adjustment is the difference to the full 30.1, so 10 is asked for as about -20.1. The
    // subtraction may leave binary fractions, which the pricing has to absorb.
    const sheet = priced(undefined, [form(...lines)], { expectedAdjustmentFee: wanted - 30.1 });
    const cents = linesOf(sheet).map(({ receivableFee }) => Math.round(receivableFee * 100));
    expect(cents.reduce((sum, one) => sum + one)).toBe(Math.round(wanted * 100));
    // When 0.01 is spread over three lines, at least two must get nothing. A correction of
    // rounding errors must not push one of them below zero.
    expect(Math.min(...cents)).toBeGreaterThanOrEqual(0);
  }
  // a surcharge is kept separately, because it is refunded separately
  expect(priced(undefined, [form(...lines)], { expectedAdjustmentFee: 9.9 }).markup).toBe(9.9);
  // 30.1 - 31 would leave -0.9.
  expect(() => priced(undefined, [form(...lines)], { expectedAdjustmentFee: -31 })).toThrow("不能小于0");
});

test("the total that was asked for a form is less for fewer, and doesn't change what is asked for a line later", () => {
  const asked = form(line("massage", 3), line("acupuncture", 1));
  // The full price is 3 × 98 + 80 = 374, so 187 halves each line: 147 for the massages and 40 for
  // the acupuncture.
  const [bargained] = priced(undefined, [{ ...asked, expectedTotalPrice: 187 }]).forms;
  const [massage, acupuncture] = bargained!.chargeFormItems;
  expect(needPay(priced(undefined, [bargained!]))).toBe(187);
  // half of what it costs otherwise
  expect(massage).toMatchObject({ unitPrice: 49, totalPrice: 147 });
  // The agreed unit price of 49 stays: 2 × 49 + 40 = 138, not 187 spread over fewer units.
  massage!.unitCount = 2;
  expect(needPay(priced(undefined, [bargained!]))).toBe(138);
  // A total asked for the line itself replaces its share of the form's total: 98 + 70 = 168.
  acupuncture!.expectedTotalPrice = 70;
  expect(needPay(priced(undefined, [bargained!]))).toBe(168);
});

test("a total that was asked for herbs leaves what an outside pharmacy takes for decocting them", () => {
  const order = { sourceFormType: ChargeSourceFormType.airPharmacy, vendorId: "pharmacy-yunling" };
  const chargeFormItems = [line("poria", 100, { doseCount: 7 })];
  const [asked] = priced(undefined, [{ ...order, chargeFormItems, expectedTotalPrice: 50 }]).forms;
  const prices = () => priced(undefined, [asked!]).forms[0]!.chargeFormItems.map(({ totalPrice }) => totalPrice);
  // One line went in and two come out. The second, 21, isn't bargained down, so the herbs get the
  // rest: 50 - 21 = 29.
  expect(prices()).toEqual([29, 21]);
  // Twice the doses double both parts, so the form now costs 100 although 50 was asked for
  // originally.
  asked!.chargeFormItems[0]!.doseCount = 14;
  expect(prices()).toEqual([58, 42]);
});

test("the total that was asked for a form is for what is charged, and a line takes its share along when it is left out", () => {
  const without = { isLeftOut: true };
  const asked = (expectedTotalPrice: number, members?: Json) =>
    priced(undefined, [{ ...form(line("massage", 2), line("acupuncture", 1, members)), expectedTotalPrice }]);
  // The acupuncture was already left out when the total was agreed, so the massages carry all of
  // the 150.
  expect(needPay(asked(150, without))).toBe(150);
  const [bargained] = asked(138).forms;
  // Left out after the bargain, it takes its 40 along. 138 is half of 276, so the massages stay at
  // 98 and don't rise to 138.
  Object.assign(bargained!.chargeFormItems[1]!, without);
  expect(needPay(priced(undefined, [bargained!]))).toBe(98);

  // devices don't send what is left out; one that wasn't part of the bargain has its own price
  const [massage, acupuncture, ibuprofen] = [line("massage", 2), line("acupuncture", 1), line("ibuprofen", 1)];
  const [agreed] = priced(undefined, [{ ...form(massage, acupuncture), expectedTotalPrice: 138 }]).forms;
  const priceOf = (...chargeFormItems: Json[]) => needPay(priced(undefined, [{ ...agreed, chargeFormItems }]));
  // Two massages keep their half price of 98, the ibuprofen adds its full 18.6, and the swapped
  // order still gives 138, so shares don't depend on a line's position.
  expect([priceOf(massage), priceOf(massage, ibuprofen), priceOf(acupuncture, massage)]).toEqual([98, 116.6, 138]);
});

test("coupons and cards are used as chosen again when what they were for comes back", () => {
  const chosen = {
    patientCardPromotions: [
      { id: "card-massage", checked: true, deductItems: [{ id: goodsId("massage"), checkedCount: 1 }] },
    ],
    couponPromotions: [{ id: "coupon-treatment", expectedChecked: true, currentCount: 1 }],
  };
  const lines = [line("massage", 4), line("ibuprofen", 1)];
  const before = priced("worker", [form(...lines)], chosen);
  // The copy through JSON passes the offers on as plain data, as a client would. Nothing here fits
  // the card or the coupon, yet their choice has to survive in `without.offers`, from which the
  // next sale starts.
  const without = priced("worker", [form(lines[1]!)], JSON.parse(JSON.stringify(before.offers)));
  const after = priced("worker", [form(...lines)], JSON.parse(JSON.stringify(without.offers)));
  // 392 + 18.6 = 410.6, less 98 for the massage on the card and 20 for the coupon, is 292.6.
  expect([before, without, after].map(needPay)).toEqual([292.6, 18.6, 292.6]);
});

test("what was chosen is used up with the payment, and comes back with the refund", () => {
  const card = world.store(PatientCards).find(exampleClinics.riverside.chainId, "card-acupuncture")!;
  const sheet = priced(gold, [form(line("acupuncture", 8), line("massage", 4))], {
    patientCardPromotions: [
      { id: card.id, checked: true, deductItems: [{ id: goodsId("acupuncture"), checkedCount: 5 }] },
    ],
    couponPromotions: [{ id: "coupon-health", expectedChecked: true, currentCount: 1 }],
    patientPointsInfo: { checked: true, checkedDeductionPrice: 20 },
  });
  // `card` and `membership` are kept as references and read again after the payment and the
  // refunds, so the test relies on the store changing these same objects.
  const { membership } = sheet.patient!;
  const couponsLeft = () => {
    // Prices another sale, which is never paid, just to read how many coupons the patient is still
    // offered. It needs enough massages for the coupon to be listed.
    const { couponPromotions } = priced(gold, [form(line("massage", 9))]).offers;
    return couponPromotions.find(({ id }: Json) => id === "coupon-health")?.totalCount;
  };
  // Three acupunctures at 68 and four massages at 83.3 make 537.2. The coupon takes 50 and the
  // points 20.
  expect(needPay(sheet)).toBe(467.2);
  cash(sheet);
  expect([card.services[0]!.left, membership!.points, couponsLeft()]).toEqual([1, 4420, 1]);

  const payments = world.store(Payments);
  const cashier = world.store(People).employee(examplePeople.cashier.id)!;
  const [acupuncture, massage] = linesOf(sheet);
  const giveBack = (one: Json, unitCount: number) => {
    const chargeForms = [{ chargeFormItems: [{ id: one.id, unitCount }] }];
    const amount = payments.dueFor(sheet, { chargeForms }).money;
    const combinedPayItems = [{ payMode: PayMethod.payCash, amount }];
    // The signature is read from the sheet on each call, because the previous refund has changed
    // it and an old one would be refused.
    payments.refund(sheet, { chargeForms, combinedPayItems, dataSignature: sheet.signature }, cashier);
    return amount;
  };
  // the three units paid with money are refunded first, then those from the card
  expect(giveBack(acupuncture!, 4)).toBe(acupuncture!.receivableFee);
  expect(card.services[0]!.left).toBe(2);
  // Nothing is due for units from the card, but the refund is still accepted, since it is the
  // chosen lines that count and not the money.
  expect(giveBack(acupuncture!, 4)).toBe(0);
  giveBack(massage!, 4);
  // Card units come back line by line, but the points and the coupon only once the whole sheet is
  // returned, which the massages complete.
  expect([card.services[0]!.left, membership!.points, couponsLeft()]).toEqual([6, 6420, 2]);
});

// A jiao is a tenth of a yuan. In the last row, rounding 110.00000000000001 up to whole cents
// first would give 111, and then 1.2 instead of 1.1.
test.each([
  [ChargeRoundingType.keep, 10.15, 10.15],
  [ChargeRoundingType.upToJiao, 10.11, 10.2],
  [ChargeRoundingType.upToYuan, 10.01, 11],
  [ChargeRoundingType.downToJiao, 10.19, 10.1],
  [ChargeRoundingType.downToYuan, 10.99, 10],
  [ChargeRoundingType.roundToJiao, 10.15, 10.2],
  [ChargeRoundingType.roundToYuan, 10.49, 10],
  // 1.1 * 100 is a little more than 110
  [ChargeRoundingType.upToJiao, 1.1, 1.1],
])("rounding %i: %d becomes %d", (type, fee, rounded) => {
  expect(roundedFee(fee, type)).toBe(rounded);
});
