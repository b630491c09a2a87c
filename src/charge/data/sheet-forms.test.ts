/*
 * Checks how a sheet's forms and lines are grouped, and what the two removing functions leave
 * behind. The sheets are made from plain objects by `JsonMapper`, and the removers change them in
 * place, so the expectations look at the sheet itself and not at a result.
 */
import { expect, test } from "vitest";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { ChargeSourceFormType, maxGroupId } from "./charge-codes";
import { ChargeInvoiceDetailData } from "./charge-records";
import { groupChargeForms, removeAllLocalAddItems, removeUnCheckFormItem, splitToGroupByGroupId } from "./sheet-forms";

const { westernPrescription, treatment } = ChargeSourceFormType;
const sheetOf = (...forms: { sourceFormType?: number; chargeFormItems: object[] }[]) =>
  JsonMapper.deserialize(ChargeInvoiceDetailData, { chargeForms: forms });

test("forms and lines are grouped in the order in which they first appear", () => {
  const lines = [{ groupId: 2 }, {}, { groupId: 0 }, { groupId: 1 }, { groupId: 2 }];
  const sheet = sheetOf(
    { sourceFormType: treatment, chargeFormItems: lines },
    { sourceFormType: westernPrescription, chargeFormItems: [] },
    { sourceFormType: treatment, chargeFormItems: [] },
  );
  const [first, second, third] = sheet.chargeForms!;
  // Spread into an array so that the order of the groups is compared too, not just their content.
  expect([...groupChargeForms(sheet)]).toEqual([
    [treatment, [first, third]],
    [westernPrescription, [second]],
  ]);
  // Five lines give four groups: 2 occurs twice, the line without a `groupId` goes to
  // `maxGroupId`, and 0 remains a group of its own.
  const groups = [...splitToGroupByGroupId(first!.chargeFormItems!)].map(([id, items]) => [id, items.length]);
  expect(groups).toEqual([
    [2, 2],
    [maxGroupId, 1],
    [0, 1],
    [1, 1],
  ]);
});

// Removing unchosen lines drops c and d; a stays because its `checked` is missing, not false.
// Removing local lines drops only a. In the first case the second form disappears along with d.
test.each([
  [removeUnCheckFormItem, [["a", "b"]]],
  [removeAllLocalAddItems, [["b", "c"], ["d"]]],
])("%o leaves no empty form", (remove, names) => {
  const sheet = sheetOf(
    {
      chargeFormItems: [
        { name: "a", localAdd: true },
        { name: "b", checked: true },
        { name: "c", checked: false },
      ],
    },
    { chargeFormItems: [{ name: "d", checked: false }] },
  );
  remove(sheet);
  expect(sheet.chargeForms!.map((form) => form.chargeFormItems!.map(({ name }) => name))).toEqual(names);
  // A new record has no forms, which both functions have to tolerate.
  expect(() => remove(new ChargeInvoiceDetailData())).not.toThrow();
});
