/*
 * Checks the pure rules for what can still be carried out, and the choice of items built on them,
 * without any page or service. The first tests feed single lines to the counting and payment
 * rules. The last one takes a whole choice through copying, grouping into rows, changing rows and
 * converting for the service, where each step works on the usages the step before has left.
 */
import { expect, test } from "vitest";
import { IndeterminateCheckboxStatus } from "@/base-ui/buttons/kiv-checkbox";
import { ChargeFormItemStatus, ChargeSourceFormType } from "@/charge/data/charge-codes";
import { ChargeFormItem } from "@/charge/data/charge-form-item";
import { GoodsType } from "@/data/goods/goods-types";
import { changeRow, choiceOf, chosenItems, copyChoice, isValid, rowsOf, statusOf } from "./execute-choice";
import { defaultCount, needExecutive, remainingCount } from "./execute-rules";

/**
 * Makes real class instances, because the rules read members such as `isPackage` that a plain
 * object with these fields would lack. `needExecutive` comes before the given fields, so a test
 * can override it.
 */
const line = (fields: Partial<ChargeFormItem>): ChargeFormItem =>
  Object.assign(new ChargeFormItem(), { needExecutive: 1, ...fields });

test("the suggested count is one, or one for each acupuncture point, but not more than is left", () => {
  const acupoints = [
    { name: "肾俞", position: "双" },
    { name: "命门", position: "单" },
  ];
  // 双 counts as two points and 单 as one, which gives 3, and 3 are left.
  expect(defaultCount(line({ unitCount: 3, acupoints }))).toBe(3);
  // The points still suggest 3, but 3 - 2 leaves only 1.
  expect(defaultCount(line({ unitCount: 3, executedUnitCount: 2, acupoints }))).toBe(1);
  expect(defaultCount(line({ unitCount: 5 }))).toBe(1);
  expect(defaultCount(line({ unitCount: 5, executedUnitCount: 5 }))).toBe(0);
  expect(remainingCount(line({ unitCount: 2.5 }))).toBe(3);
  // for a treatment, `executedTotalCount` is ignored
  expect(
    remainingCount(line({ unitCount: 10, executedUnitCount: 1, usageInfo: { executedTotalCount: 1 } as any })),
  ).toBe(9);
  const western = { sourceFormType__: ChargeSourceFormType.westernPrescription, unitCount: 30 };
  // For medicine the limit comes from `executedTotalCount`, not from the 30 units: 6 - 2 = 4.
  expect(remainingCount(line({ ...western, usageInfo: { executedTotalCount: 6 } as any, executedUnitCount: 2 }))).toBe(
    4,
  );
  // Without a total, medicine has nothing left to execute, whatever its unit count is.
  expect(remainingCount(line(western))).toBe(0);
});

test("what was refunded isn't carried out any more", () => {
  const { partRefund, refunded } = ChargeFormItemStatus;
  const partly = line({ status: partRefund, unitCount: 4, canRefundUnitCount: 2, executedUnitCount: 1 });
  expect([needExecutive(partly), remainingCount(partly)]).toEqual([true, 1]);
  expect(needExecutive(line({ status: refunded, unitCount: 4 }))).toBe(false);
});

test("where the clinic wants the money first, only what is paid can be executed", () => {
  const unpaid = line({ unitCount: 1 });
  expect([needExecutive(unpaid), needExecutive(unpaid, true)]).toEqual([true, false]);
  expect(needExecutive(line({ unitCount: 1, status: ChargeFormItemStatus.charged }), true)).toBe(true);
});

test("an infusion is chosen as a whole and a package deal by its parts, and a copy can be changed separately", () => {
  const sourceFormType__ = ChargeSourceFormType.infusionPrescription;
  const usageInfo: any = { executedTotalCount: 3 };
  const infusion = { chargeFormId: "form", groupId: 1, sourceFormType__, usageInfo };
  const parts = [line({ id: "moxa", unitCount: 2 }), line({ id: "cups", unitCount: 1 })];
  const items = [
    line({ id: "saline", ...infusion }),
    line({ id: "antibiotic", ...infusion }),
    line({ id: "package", productType: GoodsType.package, composeChildren: parts }),
  ];
  const choice = choiceOf(items, true);
  const copy = copyChoice(choice);
  // The rows hold the usage objects of `copy` itself, so `changeRow` also changes the copy.
  const rows = rowsOf(copy);
  expect(rows.map((row) => row.items.map(({ id }) => id))).toEqual([["saline", "antibiotic"], ["moxa"], ["cups"]]);

  changeRow(rows[0]!, { checked: true, count: 2 });
  changeRow(rows[1]!, { checked: false });
  // The moxa row is off while the infusion and the cups are still on.
  expect(statusOf(rows)).toBe(IndeterminateCheckboxStatus.some);
  expect(chosenItems(copy)).toEqual([
    { chargeFormItemId: "saline", count: 2 },
    { chargeFormItemId: "antibiotic", count: 2 },
    { chargeFormItemId: "cups", count: 1 },
  ]);
  // This was the last checked part, so the package deal is unchecked with it.
  changeRow(rows[2]!, { checked: false });
  expect(copy.get(items[2]!)!.checked).toBe(false);
  changeRow(rows[0]!, { checked: true, count: 0 });
  expect(isValid(rows)).toBe(false);
  // The original keeps its four suggested counts, though the copy now has zeros and unchecked
  // parts.
  expect(chosenItems(choice).map(({ count }) => count)).toEqual([1, 1, 1, 1]);
});
