/*
 * Checks the rules for refunds, empty lines and possible amounts, and how a change of doses
 * spreads over a sheet. Each case builds its own small sheet from plain data, because the
 * functions under test change the sheet in place. Fields that a case leaves out fall back to the
 * defaults in the rules, and some cases depend on that.
 */
import { expect, test } from "vitest";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { GoodsType } from "@/data/goods/goods-types";
import { ChargeFormItemStatus, ChargeSourceFormType } from "../../data/charge-codes";
import { ChargeInvoiceDetailData } from "../../data/charge-records";
import { setDoseCount } from "../../utils/processing";
import { firstImpossible, judgeHasNeedRefund, knownAmounts, removeZeroCountItems } from "./sheet-rules";

/**
 * Mapped and not cast, because the rules read members such as compareKey(), displayUnit and
 * isAirPharmacy, which the plain objects here don't have.
 */
const sheetOf = (chargeForms: object[], members: object = {}) =>
  JsonMapper.deserialize(ChargeInvoiceDetailData, { chargeForms, ...members });

const { unCharged, charged, refunded, chargeBack, partRefund } = ChargeFormItemStatus;
/**
 * Both must be numbers for the lines to decide: judgeHasNeedRefund answers true at once unless
 * owedRefundFee is exactly 0.
 */
const settled = { owedRefundFee: 0, netAdjustmentFee: 0 };

// A refunded line can't be refunded again, so in the first three rows true comes from the money
// alone. From the fifth row on the money is settled and the lines decide. Without lines none
// differs from chargeBack, which gives true as well.
test.each<[boolean, string, object | undefined, [ChargeFormItemStatus, number?][]]>([
  [true, "money is still owed to the patient", { owedRefundFee: 5 }, [[refunded]]],
  [true, "nothing is known about the money", undefined, [[refunded]]],
  [true, "a raise is left", { ...settled, netAdjustmentFee: 10 }, [[refunded]]],
  [false, "a discount isn't one", { ...settled, netAdjustmentFee: -10 }, [[refunded]]],
  [true, "a part of a line is left", settled, [[partRefund, 2]]],
  [false, "all was handed over", settled, [[charged, 0], [unCharged]]],
  [true, "everything was taken back", settled, [[chargeBack], [chargeBack]]],
  [true, "there are no lines", settled, []],
])("can be refunded: %s, since %s", (expected, _reason, chargeSheetSummary, lines) => {
  const chargeFormItems = lines.map(([status, canRefundUnitCount]) => ({ status, canRefundUnitCount }));
  expect(judgeHasNeedRefund(sheetOf([{ chargeFormItems }], { chargeSheetSummary }))).toBe(expected);
});

test("lines with the amount 0 are removed, and so are forms without lines", () => {
  // 0 × 1 isn't above 0, so this line goes. The line "ordered" has no counts, is taken as 1 × 1
  // and stays.
  const added = { unitCount: 0, doseCount: 1 };
  const sheet = sheetOf([
    { id: "1", chargeFormItems: [{ id: "ordered" }, added] },
    { id: "2", chargeFormItems: [added] },
    { id: "3", sourceFormType: ChargeSourceFormType.airPharmacy, chargeFormItems: [added] },
  ]);
  expect(removeZeroCountItems(sheet)).toBe(true);
  // Form 2 has lost its only line and goes with it; form 3 keeps its line because it belongs to an
  // outside pharmacy.
  expect(sheet.chargeForms!.map(({ id, chargeFormItems }) => [id, chargeFormItems!.length])).toEqual([
    ["1", 1],
    ["3", 1],
  ]);
  // The line left with the amount 0 doesn't count as removed, so a second run finds nothing to do.
  expect(removeZeroCountItems(sheet)).toBe(false);
});

test("the bags of a decoction follow its doses, and its fee is no longer the one that was bargained", () => {
  const { chinesePrescription, decoction } = ChargeSourceFormType;
  const sheet = sheetOf([
    { id: "herbs", sourceFormType: chinesePrescription, chargeFormItems: [{ doseCount: 7 }, { doseCount: 7 }] },
    {
      sourceFormType: decoction,
      processInfo: { chargeFormId: "herbs", processBagUnitCount: 1.5, totalProcessCount: 11 },
      chargeFormItems: [{ productType: GoodsType.decoctionFee, expectedTotalPrice: 5 }],
    },
  ]);
  setDoseCount(sheet, sheet.chargeForms![0]!, 3);
  expect(sheet.chargeForms![0]!.chargeFormItems!.map(({ doseCount }) => doseCount)).toEqual([3, 3]);
  // 3 doses × 1.5 bags make 4.5, which becomes 5 whole bags, just as 7 doses made 11 out of 10.5.
  // The decoction finds its herbs by chargeFormId.
  expect(sheet.chargeForms![1]!.processInfo!.totalProcessCount).toBe(5);
  expect(sheet.chargeForms![1]!.chargeFormItems![0]!.expectedTotalPrice).toBeUndefined();
});

test("a change of doses clears a bargained total, and doesn't multiply an outside pharmacy's fees", () => {
  const herb = { doseCount: 7, unitPrice: 0.1, expectedTotalPrice: 7 };
  const parcel = { productType: GoodsType.deliveryFee, doseCount: 1, expectedUnitPrice: 8 };
  const decoction = { productType: GoodsType.decoctionFee, doseCount: 1, expectedUnitPrice: 10 };
  const sheet = sheetOf([{ chargeFormItems: [herb, parcel, decoction] }]);
  setDoseCount(sheet, sheet.chargeForms![0]!, 3);
  // The herb keeps its price per unit and loses the total, which was meant for 7 doses. The
  // parcel's bargained 8 stays, but the decoction's 10 is cleared.
  expect(sheet.chargeForms![0]!.chargeFormItems).toMatchObject([
    { doseCount: 3, expectedUnitPrice: 0.1, expectedTotalPrice: undefined },
    { doseCount: 1, expectedUnitPrice: 8 },
    { doseCount: 1, expectedUnitPrice: undefined },
  ]);
});

test("half an ampoule is possible if the doctor has ordered it, but not as another amount", () => {
  const ampoules = {
    unit: "支",
    unitCount: 0.5,
    productInfo: { id: "7", type: GoodsType.medicine, packageUnit: "支" },
  };
  const sheet = sheetOf([{ chargeFormItems: [{ id: "1", ...ampoules }] }]);
  // Taken before the edit, and only from lines with an id. The key contains the amount, so 0.5 is
  // known and 1.5 is not.
  const known = knownAmounts(sheet);
  const [item] = sheet.chargeForms![0]!.chargeFormItems!;
  expect(firstImpossible(sheet, known)).toBeUndefined();
  item!.unitCount = 1.5;
  expect(firstImpossible(sheet, known)).toBe(item);
});
