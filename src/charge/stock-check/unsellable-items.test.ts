/*
 * Checks which lines of a sheet count as off sale and which as short. Each case builds a sheet
 * with a single line and compares the number of disabled lines and the text of the first short
 * one.
 */
import { expect, test } from "vitest";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { GoodsType, PharmacyType } from "@/data/goods/goods-types";
import { ChargeInvoiceDetailData } from "../data/charge-records";
import { disabledItems, shortItems } from "./unsellable-items";

/**
 * Two boxes are in stock and `line` asks for three, so it is short unless a case changes something
 * that exempts it.
 */
const pills = { id: "1", type: GoodsType.medicine, packageUnit: "盒", stockPackageCount: 2 };
const line = { productType: GoodsType.medicine, productInfo: pills, unit: "盒", unitCount: 3, doseCount: 1 };
/**
 * One box is within the stock of two, so this line can only be reported for being off sale.
 */
const disabled = { ...line, unitCount: 1, productInfo: { ...pills, disableSell: 1 } };

/**
 * The sheet is deserialized instead of used as plain JSON, because the checks call methods of the
 * line such as `stockInfo`.
 */
const problemsOf = (item: object, form: object = {}) => {
  const json = { chargeForms: [{ ...form, chargeFormItems: [item] }] };
  const sheet = JsonMapper.deserialize(ChargeInvoiceDetailData, json);
  return [disabledItems(sheet).length, shortItems(sheet)[0]?.tips];
};

test.each([
  ["more than there is", line, [0, "库存不足，剩余2盒"]],
  ["no more than there is", { ...line, unitCount: 2 }, [0, undefined]],
  ["not charged now", { ...line, checked: false }, [0, undefined]],
  ["charged before", { ...line, status: 1 }, [0, undefined]],
  ["taken back before", { ...line, status: 3 }, [0, undefined]],
  ["brought by the patient", { ...line, chargeType: 1, productInfo: undefined }, [0, undefined]],
  ["off sale", disabled, [1, undefined]],
  ["gone from the catalogue", { ...line, productInfo: undefined }, [1, undefined]],
  ["a fee", { ...disabled, productType: GoodsType.deliveryFee }, [0, undefined]],
])("a line that is %s", (_, item, problems) => {
  expect(problemsOf(item)).toEqual(problems);
});

test("an outside pharmacy has a stock of its own", () => {
  expect(problemsOf(line, { pharmacyType: PharmacyType.air })).toEqual([0, undefined]);
});
