/*
 * Checks the conversion between charge lines and prescription lines, and the creation of new
 * charge lines from goods. The first test follows one line to the editor's form, edits it and
 * converts it back, which shows what is carried along, what is moved and what is dropped. The
 * others cover the fallbacks for the kind of a line, the fees that are left out and the defaults
 * of a new line.
 */
import { expect, test } from "vitest";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { GoodsInfo } from "@/data/goods/goods-info";
import { GoodsSubType, GoodsType } from "@/data/goods/goods-types";
import { PrescriptionFormItem } from "@/outpatient/data/prescription/prescription-forms";
import { ChargeFormItemStatus } from "../data/charge-codes";
import { ChargeFormItem } from "../data/charge-records";
import {
  chargeFormItemsToPrescriptionFormItems,
  chargeFormItemToPrescriptionFormItem,
  createChargeFormItem,
  prescriptionFormItemToChargeFormItem,
} from "./item-conversion";

const { medicine, treatment, deliveryFee, decoctionFee, ingredient } = GoodsType;
const { medicineWestern, medicineChinese } = GoodsSubType;

test("a charge line goes through an editor of prescriptions and back without a loss", () => {
  // executedTotalCount isn't one of the members that are copied to the prescription line itself.
  // It survives only because the whole usage record travels along.
  const item = JsonMapper.deserialize(ChargeFormItem, {
    id: "1",
    chargeFormId: "2",
    status: ChargeFormItemStatus.charged,
    productId: "7",
    productType: medicine,
    productSubType: medicineWestern,
    productInfo: { id: "7", medicineCadn: "阿莫西林胶囊" },
    unitCount: 2,
    usageInfo: { usage: "口服", freq: "tid", days: 3, executedTotalCount: 9 },
    composeChildren: [{ productType: treatment }],
    sentByService: true,
  });
  const line = chargeFormItemToPrescriptionFormItem(item);
  expect(line).toMatchObject({
    type: medicine,
    subType: medicineWestern,
    displayName: "阿莫西林胶囊",
    goodsId: "7",
    unitCount: 2,
    usage: "口服",
    freq: "tid",
    days: 3,
    composeChildren: [{ type: treatment }],
  });
  line.days = 5;
  // Clearing a member in the editor must clear it on the charge line too, and not bring back the
  // former value.
  line.freq = undefined;
  const back = prescriptionFormItemToChargeFormItem(line);
  item.usageInfo!.days = 5;
  item.usageInfo!.freq = undefined;
  // The round trip through JSON leaves plain data and drops undefined members, so the cleared freq
  // needs the check of its own below.
  expect(back).toMatchObject(JSON.parse(JSON.stringify(item)));
  expect(back.usageInfo!.freq).toBeUndefined();
  expect(back).not.toHaveProperty("goodsId");
  expect(back.goodsInfo).toBeInstanceOf(GoodsInfo);
});

test("the kind of a line comes from the line, its goods or the caller, in this order", () => {
  expect(chargeFormItemToPrescriptionFormItem(new ChargeFormItem(), medicine, medicineChinese)).toMatchObject({
    type: medicine,
    subType: medicineChinese,
  });
  const kindOf = (json: object) => {
    const line = JsonMapper.deserialize(PrescriptionFormItem, json);
    return prescriptionFormItemToChargeFormItem(line, medicine, medicineChinese).productType;
  };
  const productInfo = { id: "1", type: treatment };
  // The first line has a kind that differs from its goods', and its own wins. The last has
  // neither, so the caller's is taken.
  expect([kindOf({ type: 2, productInfo }), kindOf({ productInfo }), kindOf({})]).toEqual([2, treatment, medicine]);
});

test("fees are no lines of a prescription", () => {
  const items = [medicine, deliveryFee, decoctionFee, ingredient, treatment].map((productType) =>
    JsonMapper.deserialize(ChargeFormItem, { productType }),
  );
  // What remains keeps its order.
  expect(chargeFormItemsToPrescriptionFormItems(items).map(({ type }) => type)).toEqual([medicine, treatment]);
});

const tablets = {
  id: "7",
  type: medicine,
  subType: medicineWestern,
  packageUnit: "盒",
  pieceUnit: "片",
  dismounting: 1,
};
const prices = { packagePrice: 12, piecePrice: 0.5, pieceNum: 24 };

// By default it is one whole package at 12. Six pieces cost 0.5 each and set useDismounting. A
// count of 0 is a real count and must not turn into the default 1.
test.each([
  [undefined, { unit: "盒", unitCount: 1, doseCount: 1, unitPrice: 12, useDismounting: 0 }],
  [
    { unit: "片", count: 6 },
    { unit: "片", unitCount: 6, unitPrice: 0.5, useDismounting: 1 },
  ],
  [
    { count: 0, doctorId: "d", nurseName: "赵" },
    { unitCount: 0, doctorId: "d", nurseName: "赵" },
  ],
])("a new line with usage %o", (usage, expected) => {
  const goods = JsonMapper.deserialize(GoodsInfo, { ...tablets, ...prices, unit: "盒" });
  const common = { localAdd: true, status: ChargeFormItemStatus.unCharged, productId: "7", productInfo: goods };
  expect(createChargeFormItem(goods, usage)).toMatchObject({ ...common, ...expected });
});
