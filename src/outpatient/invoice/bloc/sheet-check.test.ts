/*
 * Builds sheets as plain objects, turns them into OutpatientInvoiceDetail and compares the text
 * that problemOfOrders answers. Since it returns the first problem it meets, each sheet passes the
 * earlier checks: the patient has an age, and other parts are filled in up to the one in question.
 */
import { expect, test } from "vitest";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { GoodsType, PharmacyType } from "@/data/goods/goods-types";
import { OutpatientInvoiceDetail } from "../../data/consultation-sheet";
import { problemOfOrders } from "./sheet-check";

const astragalus = {
  id: "1",
  type: GoodsType.medicine,
  name: "黄芪",
  displayName: "黄芪",
  pieceUnit: "g",
  pieceNum: 1,
};
const inStock = { ...astragalus, stockPieceCount: 50, stockPackageCount: 0 };
/**
 * The count is for one dose: 10 g here, so five doses use up the 50 g in stock.
 */
const herb = (unitCount: number) => ({ displayName: "黄芪", unit: "g", unitCount, productInfo: inStock });
const herbal = (form: object) => ({ prescriptionChineseForms: [{ prescriptionFormItems: [herb(10)], ...form }] });
/**
 * One package holds 30 g of the herb, so a second one brings the demand to 60 g.
 */
const packages = (unitCount: number) => {
  const children = [{ ...inStock, composeUseDismounting: 1, composePieceCount: 30 }];
  const productInfo = { id: "2", type: GoodsType.package, name: "套餐", children };
  return { productForms: [{ productFormItems: [{ unitCount, productInfo }] }] };
};

test("a package with a part that is no longer sold can't be ordered", () => {
  const sheet = JsonMapper.deserialize(OutpatientInvoiceDetail, { patient: { age: { year: 30 } }, ...packages(1) });
  sheet.productForms![0]!.productFormItems![0]!.productInfo!.children![0]!.disableSell = 1;
  expect(problemOfOrders(sheet, true)).toBe("套餐中的黄芪已停用，请移除后再提交");
});

// Neither the line nor its goods has an id, which makes the medicine unknown outside a herbal
// form. An infusion form also keeps out the check for missing parts, which is for western forms.
test("a copied medicine that the clinic has deleted since can only be one that the patient brings", () => {
  const patient = { age: { year: 30 } };
  const problemOf = (line: object) => {
    const deleted = { displayName: "甲", unit: "盒", unitCount: 1, productInfo: { displayName: "甲" }, ...line };
    const prescriptionInfusionForms = [{ prescriptionFormItems: [deleted] }];
    return problemOfOrders(
      JsonMapper.deserialize(OutpatientInvoiceDetail, { patient, prescriptionInfusionForms }),
      true,
    );
  };
  expect([{}, { specialRequirement: "【自备】" }].map(problemOf)).toEqual([
    "甲已不在商品目录中，请移除后再提交",
    undefined,
  ]);
});

test("an infusion needs a unit in which its medicine is sold", () => {
  const productInfo = { id: "3", type: GoodsType.medicine, displayName: "葡萄糖", packageUnit: "瓶" };
  const prescriptionInfusionForms = [{ prescriptionFormItems: [{ unitCount: 2, displayName: "葡萄糖", productInfo }] }];
  const patient = { age: { year: 30 } };
  const sheet = JsonMapper.deserialize(OutpatientInvoiceDetail, { patient, prescriptionInfusionForms });
  expect(problemOfOrders(sheet, true)).toBe("请选择葡萄糖的单位");
});

// The form is asked for its doses before its lines are looked at, and only while it has no charge
// status.
test("herbs need a number of doses", () => {
  const sheet = JsonMapper.deserialize(OutpatientInvoiceDetail, { patient: { age: { year: 30 } }, ...herbal({}) });
  expect(problemOfOrders(sheet, true)).toBe("请填写中药处方的剂数");
});

test.each([
  ["five doses", herbal({ doseCount: 5 }), undefined],
  ["six doses", herbal({ doseCount: 6 }), "黄芪库存不足"],
  ["six doses of an outside pharmacy", herbal({ doseCount: 6, pharmacyType: PharmacyType.air }), undefined],
  ["one package", packages(1), undefined],
  ["two packages", packages(2), "黄芪库存不足"],
])("where only what is in stock may be prescribed, and that is 50 g: %s", (_, orders, problem) => {
  // With `true` the check ends before stock is compared, so even 60 g of 50 g passes.
  const sheet = JsonMapper.deserialize(OutpatientInvoiceDetail, { patient: { age: { year: 30 } }, ...orders });
  expect([problemOfOrders(sheet, false), problemOfOrders(sheet, true)]).toEqual([problem, undefined]);
});
