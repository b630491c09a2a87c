import { expect, test } from "vitest";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { OutpatientInvoiceDetail } from "../data/consultation-sheet";
import { formLists, formsOf, linesOfForm, prescriptionLists } from "../utils/sheet-forms";
import { mergeOrders } from "./merged-orders";
import type { PrescriptionList } from "./sheet-orders";

const linesIn = (list: string) => (list === "productForms" ? "productFormItems" : "prescriptionFormItems");
const sheetWith = (list: string, forms: object[]) =>
  JsonMapper.deserialize(OutpatientInvoiceDetail, JSON.parse(JSON.stringify({ [list]: forms })));

type Change = Record<string, unknown>;
interface Order {
  line: Change;
  form?: Change;
  /** What somebody may do to a line, or to the whole order. `undefined` clears what is there. */
  lineChanges: Change[];
  formChanges?: Change[];
}

const given = { usage: "口服", freq: "bid", dosage: "1", dosageUnit: "片", days: 7 };
const medicine = { unit: "盒", unitCount: 1, specialRequirement: "饭后", ...given };
const course = [
  { usage: "含服" },
  { freq: "tid" },
  { dosage: "2", dosageUnit: "片" },
  { dosage: "10", dosageUnit: "mg" },
  { days: 3 },
];
const amounts = [
  { unit: "盒", unitCount: 2 },
  { unit: "片", unitCount: 14, useDismounting: 1 },
];
const remarks = [{ specialRequirement: "空腹" }, { specialRequirement: undefined }];

const orders: Record<PrescriptionList | "productForms", Order> = {
  prescriptionWesternForms: {
    line: medicine,
    lineChanges: [...course, ...amounts, ...remarks, { ast: 1 }, { chargeType: 1 }, { groupId: 1 }],
    formChanges: [{ psychotropicNarcoticType: 1 }],
  },
  prescriptionInfusionForms: {
    line: { ...medicine, groupId: 1, ivgtt: 40, ivgttUnit: "滴/分钟" },
    lineChanges: [
      ...course,
      ...amounts,
      ...remarks,
      { ivgtt: 60, ivgttUnit: "滴/分钟" },
      { ivgtt: 2, ivgttUnit: "ml/h" },
      { ast: 1 },
    ],
  },
  prescriptionChineseForms: {
    line: { unit: "g", unitCount: 10, specialRequirement: "先煎" },
    form: {
      ...{ specification: "中药饮片", doseCount: 3, usage: "水煎服", dailyDosage: "1日1剂", freq: "1日2次" },
      ...{ usageLevel: "每次1袋", requirement: "饭后", pharmacyNo: 1 },
      ...{ usageType: 1, usageSubType: 1, isDecoction: true, processName: "人工煎药" },
    },
    lineChanges: [
      { unitCount: 15, eqUnitCount: undefined },
      { unitCount: undefined, eqUnitCount: 15, eqCoefficient: 4 },
      ...remarks,
    ],
    formChanges: [
      ...[
        { doseCount: 5 },
        { usage: "外用" },
        { dailyDosage: "2日1剂" },
        { freq: "1日3次" },
        { usageLevel: "每次2袋" },
      ],
      ...[
        { requirement: "睡前" },
        { requirement: undefined },
        { processRemark: "浓煎" },
        { contactMobile: "13800000000" },
      ],
      { usageType: 2, usageSubType: 1, isDecoction: false, processName: "打粉" },
      { usageType: 1, usageSubType: 2, isDecoction: true, processName: "机器煎药" },
      { deliveryInfo: { deliveryName: "张伟", addressDetail: "湖滨路9号" } },
    ],
  },
  prescriptionExternalForms: {
    line: {
      ...{ unit: "次", unitCount: 6, billingType: 1, dosage: "3", externalUnitCount: 1, freq: "qd" },
      ...{ acupoints: [{ name: "百会", position: "单" }], specialRequirement: "留针" },
    },
    form: { usageType: 1 },
    lineChanges: [
      ...[{ unitCount: 8, billingType: 1 }, { dosage: "5" }, { freq: "bid" }, { externalUnitCount: 2 }, ...remarks],
      ...[{ acupoints: [{ name: "合谷", position: "双" }] }, { externalGoodsItems: [{ name: "黄芪", unitCount: 3 }] }],
    ],
  },
  productForms: {
    line: { unit: "次", unitCount: 1, remark: "空腹", toothNos: [16], doctorId: "1", departmentId: "1" },
    lineChanges: [
      ...[{ unitCount: 3 }, { remark: "急查" }, { remark: undefined }, { toothNos: [26] }, { toothNos: undefined }],
      ...[
        { doctorId: "2", departmentId: "1" },
        { doctorId: "3", departmentId: "3" },
        { nurseId: "4" },
        { days: 2 },
        { freq: "qd" },
      ],
    ],
  },
};

const cases = Object.entries(orders).flatMap(([list, { line, form = {}, lineChanges, formChanges = [] }]) => {
  const sheetOf = ({ of, change }: { of: string; change: Change }) => {
    const written = { id: "line", productInfo: { id: "goods", name: "甲" }, ...line, ...(of === "line" && change) };
    return sheetWith(list, [{ id: "form", ...form, ...(of === "form" && change), [linesIn(list)]: [written] }]);
  };
  const changes = [
    ...lineChanges.map((change) => ({ of: "line", change })),
    ...formChanges.map((change) => ({ of: "form", change })),
  ];
  return changes.flatMap((here) =>
    changes.map((there) => ({ list, here, there, sheetOf, name: JSON.stringify([here.change, there.change]) })),
  );
});

test.each(cases)("a change holds, whatever else changes on another phone: $list $name", ({ list, ...changes }) => {
  const { here, there, sheetOf } = changes;
  const { orders } = mergeOrders(sheetOf(here), sheetOf(there), sheetOf({ of: "", change: {} }));
  const [form] = formsOf(orders);
  const merged: Record<string, unknown> = { form, line: linesOfForm(form!)[0] };
  expect(merged[here.of]).toMatchObject(here.change);
  const isSame = here.of === there.of && Object.keys(there.change).some((name) => name in here.change);
  if (!isSame) expect(merged[there.of]).toMatchObject(there.change);
});

// Each letter is a line, `|` begins another order, `*` means that it was paid. What is infused together, and the herbs of a
// formula, can end otherwise.
const together = ["prescriptionInfusionForms", "prescriptionChineseForms"];
const ways = [
  { here: "abc", there: "abd", merged: "abdc" },
  { here: "abc", there: "abc", merged: "abc" },
  { here: "bc", there: "a", merged: "c" },
  { here: "ab|c", there: "ab|c", merged: "ab|c" },
  { here: "ab|c", there: "ab|cd", merged: "ab|cd" },
  { here: "abc", there: "ab|c", merged: "ab|c", whole: "abc|c" },
  { here: "ab|c", there: "abc", merged: "abc", whole: "abc|c" },
  { here: "", there: "b", merged: "" },
  { here: "", there: "abc", merged: "c", whole: "abc" },
  { here: "abc", there: "", merged: "c", whole: "abc" },
  { here: "abc", there: "ab*", merged: "ab|c", whole: "ab, undone" },
  { here: "abcd", there: "abc*", merged: "abc|d", whole: "abc, undone" },
  { here: "b", there: "ab*", merged: "ab, undone" },
  { here: "bc", there: "ab*", merged: "ab|c, undone", whole: "ab, undone" },
];
test.each(formLists.flatMap((list) => ways.map((way) => ({ list, whole: way.merged, ...way }))))(
  "what is added stands there once, what is removed is gone: $list $here and $there",
  ({ list, ...way }) => {
    const sheetOf = (text: string, phone: string) => {
      const forms = text.split("|").filter(Boolean);
      const written = forms.map((form, place) => {
        const chargeStatus = form.endsWith("*") ? 1 : 0;
        const lines = [...form.replace("*", "")].map((name) => {
          const keyId = "ab".includes(name) ? name : phone + name;
          return {
            id: phone === "here" && keyId !== name ? undefined : keyId,
            keyId,
            chargeStatus,
            productInfo: { id: name },
          };
        });
        return { keyId: place === 0 ? "form" : phone, chargeStatus, [linesIn(list)]: lines };
      });
      return sheetWith(list, written);
    };
    const { orders, hasUndone } = mergeOrders(
      sheetOf(way.here, "here"),
      sheetOf(way.there, "there"),
      sheetOf("ab", ""),
    );
    const forms = formsOf(orders).map((form) =>
      linesOfForm(form)
        .map(({ goodsInfo }) => goodsInfo!.id)
        .join(""),
    );
    expect(forms.join("|") + (hasUndone ? ", undone" : "")).toBe(together.includes(list) ? way.whole : way.merged);
  },
);

test("a formula that goes to another pharmacy isn't processed as the former one would do it", () => {
  const sheetOf = (form: object, ...herbs: string[]) => {
    const lines = herbs.map((name) => ({ id: name, keyId: name, productInfo: { id: name } }));
    return sheetWith("prescriptionChineseForms", [{ id: "form", doseCount: 3, ...form, prescriptionFormItems: lines }]);
  };
  const outside = { specification: "中药颗粒", pharmacyType: 1, vendorId: "vendor" };
  const decocted = { usageType: 1, isDecoction: true, processBagUnitCount: 4, totalProcessCount: 20, doseCount: 5 };
  const merge = (...[here, there, found]: OutpatientInvoiceDetail[]) =>
    formsOf(mergeOrders(here!, there!, found!).orders);
  const unprocessed = { usageType: undefined, isDecoction: undefined, totalProcessCount: undefined };
  expect(merge(sheetOf(outside, "a"), sheetOf(decocted, "a", "b"), sheetOf({}, "a"))).toMatchObject([
    { ...outside, ...unprocessed, doseCount: 5, prescriptionFormItems: [{ id: "a" }] },
  ]);
  expect(merge(sheetOf(decocted, "a"), sheetOf(outside, "a"), sheetOf({}, "a"))).toMatchObject([
    { ...outside, ...unprocessed, doseCount: 5 },
  ]);
  // the same pharmacy has all herbs, whatever it makes of them
  const made = { ...outside, medicineStateScopeId: "2" };
  expect(merge(sheetOf(made, "a"), sheetOf(outside, "a", "b"), sheetOf(outside, "a"))).toMatchObject([
    { ...made, prescriptionFormItems: [{ id: "a" }, { id: "b" }] },
  ]);
});

const ofLine = { expectedTotalPrice: 5, isTotalPriceChanged: 1 };
const more = { unitCount: 2 };
const remark = { specialRequirement: "空腹", remark: "空腹" };
test.each([
  { here: { line: ofLine }, there: { line: remark }, agreed: [undefined, 5] },
  { here: { line: remark }, there: { line: ofLine }, agreed: [undefined, 5] },
  { here: { line: ofLine }, there: { line: more }, agreed: [undefined, undefined] },
  { here: { line: more }, there: { line: ofLine }, agreed: [undefined, undefined] },
  { here: { line: { ...ofLine, ...more } }, there: { line: remark }, agreed: [undefined, 5] },
  { here: { line: ofLine }, there: { line: { ...ofLine, expectedTotalPrice: 7 } }, agreed: [undefined, 5] },
  { here: { form: ofLine }, there: { line: remark }, agreed: [5, undefined] },
  { here: { line: remark }, there: { form: ofLine }, agreed: [5, undefined] },
  { here: { form: ofLine }, there: { line: more }, agreed: [undefined, undefined] },
  { here: { line: more }, there: { form: ofLine }, agreed: [undefined, undefined] },
  { here: { form: ofLine }, there: { line: ofLine }, agreed: [undefined, undefined] },
])("a price holds for what it was agreed on: $here, $there", ({ here, there, agreed }) => {
  // products have no price for all of them
  for (const list of "form" in here || "form" in there ? prescriptionLists : formLists) {
    const sheetOf = ({ form, line }: { form?: object; line?: object }) => {
      const written = { id: "line", productInfo: { id: "goods" }, unit: "次", unitCount: 1, billingType: 1, ...line };
      return sheetWith(list, [{ id: "form", ...form, [linesIn(list)]: [written] }]);
    };
    const [form] = formsOf(mergeOrders(sheetOf(here), sheetOf(there), sheetOf({})).orders);
    const prices = [form!, linesOfForm(form!)[0]!].map(({ expectedTotalPrice }) => expectedTotalPrice);
    expect([list, ...prices]).toEqual([list, ...agreed]);
  }
});

test.each([
  [{ line: ofLine }, { form: { doseCount: 14 } }, undefined],
  [{ form: { doseCount: 14 } }, { line: ofLine }, undefined],
  [{ line: ofLine }, { form: { requirement: "饭后" } }, 5],
  [{ line: ofLine, form: { doseCount: 14 } }, { line: remark }, 5],
])("a price for a herb holds for as many doses as it was agreed on: %j, %j", (here, there, agreed) => {
  const sheetOf = ({ form, line }: { form?: object; line?: object }) => {
    const herb = { id: "line", productInfo: { id: "goods" }, unit: "g", unitCount: 5, ...line };
    return sheetWith("prescriptionChineseForms", [
      { id: "form", doseCount: 7, ...form, prescriptionFormItems: [herb] },
    ]);
  };
  const [form] = formsOf(mergeOrders(sheetOf(here), sheetOf(there), sheetOf({})).orders);
  expect(linesOfForm(form!)[0]!.expectedTotalPrice).toBe(agreed);
});

test("what is added to an order with a price of its own, while that is paid, undoes nothing", () => {
  const sheetOf = (form: object, ...names: string[]) => {
    const lines = names.map((name) => ({
      id: name === "new" ? undefined : name,
      keyId: name,
      productInfo: { id: name },
    }));
    return sheetWith("prescriptionWesternForms", [{ id: "form", ...form, prescriptionFormItems: lines }]);
  };
  const [here, there] = [sheetOf({}, "a", "new"), sheetOf({ ...ofLine, chargeStatus: 1 }, "a")];
  const { orders, hasUndone } = mergeOrders(here, there, sheetOf(ofLine, "a"));
  expect([hasUndone, ...formsOf(orders).map(({ expectedTotalPrice }) => expectedTotalPrice)]).toEqual([
    false,
    5,
    undefined,
  ]);
});
