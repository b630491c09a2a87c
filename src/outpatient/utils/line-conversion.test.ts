/*
 * Checks the way of a prescription line into an editor and back, and the forms made from what the
 * editor returns. The first half converts single lines: `fillItemFromPrescription` gives the goods
 * and usage to edit, and `fillPrescriptionFromItem` writes them to a line again. The second half
 * builds groups with `group` and passes them to the three functions that create forms. Lines and
 * goods are read from JSON, so the tests also cover how stored data is mapped.
 */
import { expect, test } from "vitest";
import { ChargeSourceFormType, maxGroupId } from "@/charge/data/charge-codes";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { GoodsInfo } from "@/data/goods/goods-info";
import { GoodsSubType, GoodsType } from "@/data/goods/goods-types";
import { MedicineAddGroup } from "../data/medicine/medicine-add-group";
import { MedicineUsage } from "../data/medicine/medicine-usage";
import { MedicineUsageInput } from "../data/medicine/medicine-usage-params";
import { ChinesePrescriptionUsage, PrescriptionFormItem, VendorInfo } from "../data/prescription/prescription-forms";
import { OutpatientUtils } from "./outpatient-utils";

const line = (json: object) => JsonMapper.deserialize(PrescriptionFormItem, json);
const goods = (json: object) => JsonMapper.deserialize(GoodsInfo, json);

/**
 * A box of 20 costs 20 and a single capsule 1, so a price shows which unit it was taken from.
 */
const capsules = {
  id: "1",
  type: GoodsType.medicine,
  subType: GoodsSubType.medicineWestern,
  medicineCadn: "布洛芬",
  packageUnit: "盒",
  packagePrice: 20,
  pieceUnit: "粒",
  piecePrice: 1,
  pieceNum: 20,
  dismounting: 1,
};
/**
 * Has a price per gram and no package.
 */
const herb = {
  id: "2",
  type: GoodsType.medicine,
  subType: GoodsSubType.medicineChinese,
  pieceUnit: "g",
  piecePrice: 0.3,
};
/**
 * Sold by the package price alone, without a piece unit.
 */
const treatment = {
  id: "3",
  type: GoodsType.treatment,
  subType: GoodsSubType.treatment,
  name: "针刺",
  packagePrice: 80,
};
/**
 * Three times a day for 5 days makes the 15 capsules. The dosage is a string with a trailing zero,
 * which has to survive the way through the editor.
 */
const taken = { usage: "口服", freq: "tid", dosage: "0.50", dosageUnit: "g", days: 5, unit: "粒", unitCount: 15 };

// The members are chosen to be easy to lose. In the first case, 15 capsules at 0.9 make 13.5, and
// the fraction of 0.01 gives the total of 13.51; `newMember` is one that the classes don't know.
// Other cases have a range as dosage, an empty `nurseId` and a price that was bargained.
test.each([
  [
    "a medicine",
    {
      id: "line",
      keyId: "k",
      sort: 3,
      type: GoodsType.medicine,
      productInfo: capsules,
      ...taken,
      useDismounting: 1,
      ast: 1,
      astResult: { result: "阴性" },
      specialRequirement: "饭后",
      pharmacyNo: 1,
      pharmacyType: 0,
      unitPrice: 0.9,
      totalPrice: 13.51,
      fractionPrice: 0.01,
      batchInfos: [{ batchId: "b" }],
      newMember: "kept",
    },
  ],
  [
    "an infusion",
    { type: GoodsType.medicine, productInfo: capsules, groupId: 2, ivgtt: 40, ivgttUnit: "滴/分钟", dosage: "1-2" },
  ],
  [
    "granules counted as herbs",
    { productInfo: herb, type: GoodsType.medicine, eqUnitCount: 10, eqCoefficient: 5, specialRequirement: "先煎" },
  ],
  [
    "a treatment",
    {
      type: GoodsType.treatment,
      productInfo: treatment,
      dosage: "2",
      days: 5,
      freq: "qd",
      unit: "次",
      unitCount: 10,
      remark: "避开伤口",
      toothNos: [11],
      acupoints: [{ name: "合谷", position: "双" }],
      doctorId: "d",
      doctorName: "林",
      departmentId: "p",
      nurseId: "",
      surgeryDetail: { name: "切除" },
    },
  ],
  [
    "what was bargained, and by whom",
    {
      type: GoodsType.medicine,
      productInfo: capsules,
      unit: "盒",
      unitCount: 1,
      unitPrice: 18,
      chargeType: 1,
      expectedTotalPrice: 18,
      isTotalPriceChanged: 1,
      unitAdjustmentFeeLastModifiedBy: "somebody",
    },
  ],
])("%s comes back from an editor as it went there", (_, json) => {
  const filled = OutpatientUtils.fillItemFromPrescription(line(json));
  // The item is written back to itself, with the goods and the usage that it was just given.
  OutpatientUtils.fillPrescriptionFromItem(filled, filled.goodsInfo!, filled.inputUsages);
  // Going through JSON drops undefined members and classes, so that stored data is compared.
  // Members that are added on the way are allowed; those of the case have to be unchanged.
  expect(JSON.parse(JSON.stringify(filled))).toMatchObject(JSON.parse(JSON.stringify(json)));
});

test("an editor's changes reach the line, and removed members leave it", () => {
  const changed = line({ ...taken, type: GoodsType.medicine, productInfo: capsules, specialRequirement: "饭后" });
  const usage = OutpatientUtils.fillItemFromPrescription(changed).inputUsages!;
  // Covers a changed unit, two removed members and one that the line didn't have before.
  Object.assign(usage, { unit: "盒", unitCount: 1, days: undefined, specialRequirement: undefined, toothNos: [11] });
  usage.dosage!.count = 0.3;
  OutpatientUtils.fillPrescriptionFromItem(changed, goods(capsules), usage);
  // Going from 粒 to 盒 switches the price to the 20 of a whole box and `useDismounting` to 0. The
  // count 0.3 becomes the string "0.3".
  expect(changed).toMatchObject({ unit: "盒", useDismounting: 0, unitPrice: 20, dosage: "0.3", toothNos: [11] });
  expect([changed.days, changed.specialRequirement]).toEqual([undefined, undefined]);
  // The line must have an array of its own, or further editing would change it without being
  // confirmed.
  usage.toothNos!.push(12);
  expect(changed.toothNos).toEqual([11]);
});

// A price from the editor wins over that of the goods, and 0 counts as a price. Without one, 粒
// gives the piece price of 1. With no unit there is nothing to choose between piece and package,
// so the price stays undefined.
test.each([
  ["the editor's", { unit: "盒", unitPrice: 18 }, 18],
  ["the editor's, also when it is free", { unit: "盒", unitPrice: 0 }, 0],
  ["that of the unit", { unit: "粒" }, 1],
  ["none without a unit", { unitCount: 2 }, undefined],
  ["none without a usage", undefined, undefined],
])("the unit price is %s", (_, usage, price) => {
  const filled = OutpatientUtils.fillPrescriptionFromItem(
    new PrescriptionFormItem(),
    goods(capsules),
    usage && Object.assign(new MedicineUsage(), usage),
  );
  expect(filled.unitPrice).toBe(price);
});

/**
 * Builds a group as an editor would return it, from pairs of goods and usage.
 */
function group(members: Partial<MedicineAddGroup>, ...chosen: [goods: object, usage: Partial<MedicineUsage>][]) {
  const result = Object.assign(new MedicineAddGroup(), members);
  for (const [json, usage] of chosen) {
    // The same object has to go into the list and serve as the key of its usage. Reading the JSON
    // anew for each pair lets one treatment appear twice with different usages.
    const item = goods(json);
    result.selectedMedicines.push(item);
    result.inputUsages.set(item, Object.assign(new MedicineUsage(), usage));
  }
  return result;
}

test("external treatments of all groups make one form, of the last group's kind", () => {
  const remark = { specialRequirement: { id: -1, name: "留针" } };
  // The groups differ in usage type, so that the form shows which one it follows. Just the first
  // treatment has a key.
  const medicines = [
    group({ groupId: 1, usageType: 1 }, [{ ...treatment, keyId: "a" }, remark], [treatment, { unitCount: 2 }]),
    group({ groupId: maxGroupId, usageType: 3, usageSubType: 4, specification: "细" }, [treatment, {}]),
  ];
  const form = OutpatientUtils.createPrescriptionExternalForm(
    new MedicineUsageInput({ medicines, psychotropicNarcoticType: 5 }),
  )!;
  expect(form).toMatchObject({ usageType: 3, usageSubType: 4, specification: "细", psychotropicNarcoticType: 5 });
  // Lines keep the order of the groups. `maxGroupId` becomes undefined, and a usage without a
  // count leaves the count open.
  expect(form.prescriptionFormItems?.map(({ groupId, unitCount }) => [groupId, unitCount])).toEqual([
    [1, undefined],
    [1, 2],
    [undefined, undefined],
  ]);
  // The requirement chosen in the editor is what the external line displays.
  expect(form.prescriptionFormItems![0]).toMatchObject({ keyId: "a", externalUsageDisplay: "留针" });
  // One form and three lines make four different keys, so the two treatments without a key each
  // got a new one.
  expect(new Set([form, ...form.prescriptionFormItems!].map(({ keyId }) => keyId)).size).toBe(4);
  expect(OutpatientUtils.createPrescriptionExternalForm(new MedicineUsageInput({ medicines: [] }))).toBeUndefined();
});

test("herbs make a form with the usage and the pharmacy that were chosen for them", () => {
  // The usage names pharmacy type 0 and the vendor below names 1, to show which of them wins.
  const chinesePrescriptionUsage = Object.assign(new ChinesePrescriptionUsage(), {
    count: 5,
    freq: { name: "1日3次" },
    usageLevel: { name: "每次10g" },
    usageScopeId: "1",
    pharmacyType: 0,
    processRemark: "少糖",
  });
  // `finishedRate` has no place on the form itself, so it is expected inside `vendor`.
  const vendor = Object.assign(new VendorInfo(), { pharmacyType: 1, vendorId: "v", finishedRate: 0.6 });
  const medicines = [group({ chinesePrescriptionUsage, vendor }, [herb, { unit: "g", unitCount: 200 }])];
  const form = OutpatientUtils.createPrescriptionChineseForm(new MedicineUsageInput({ medicines }))!;
  // `isAirPharmacy` follows from the vendor's pharmacy type, while `usageScopeId` is still the
  // usage's, since the vendor has none.
  expect(form).toMatchObject({
    doseCount: 5,
    freq: "1日3次",
    usageLevel: "每次10g",
    usageScopeId: "1",
    processRemark: "少糖",
    isAirPharmacy: true,
    vendorId: "v",
    vendor: { finishedRate: 0.6 },
  });
  // The single herb weighs 200 g. The weight isn't multiplied by the 5 doses.
  expect(form.computePrescriptionDosageWeight()).toBe(200);
  // There is a group here, but without medicines, which counts as nothing too.
  const nothing = new MedicineUsageInput({ medicines: [group({})] });
  expect(OutpatientUtils.createPrescriptionChineseForm(nothing)).toBeUndefined();
  expect(OutpatientUtils.createPrescriptionProductForm(nothing)).toBeUndefined();
});

test("each kind of product has a form of its own", () => {
  const material = { id: "4", type: GoodsType.material };
  // The material stands between two treatments, so lines have to be collected by kind and not by
  // neighbours.
  const medicines = [group({}, [treatment, {}], [material, {}], [{ ...treatment, keyId: "c" }, {}])];
  const forms = OutpatientUtils.createPrescriptionProductForm(new MedicineUsageInput({ medicines }))!;
  // The forms come in the order in which their kinds first appear.
  expect(forms.map((form) => [form.sourceFormType, form.productFormItems?.length])).toEqual([
    [ChargeSourceFormType.treatment, 2],
    [ChargeSourceFormType.material, 1],
  ]);
});

test("the products' editor keeps details that it doesn't show", () => {
  // `composeChildren` and the name in `surgeryDetail` stand for details that have to come back
  // without being edited.
  const ordered = {
    keyId: "k",
    type: GoodsType.surgery,
    productInfo: { type: GoodsType.surgery },
    unitCount: 1,
    remark: "局麻",
    surgeryDetail: { name: "切除" },
    composeChildren: [{ displayName: "麻醉" }],
  };
  const medicines = MedicineAddGroup.fromFormItems([line(ordered)]);
  // Changes one member of the detail, as an employee would, and leaves its name alone.
  medicines[0]!.selectedMedicines[0]!.surgeryDetail!.type = "急诊";
  // No known lines are passed, so the kept details have to travel with the group itself.
  const [form] = OutpatientUtils.createPrescriptionProductForm(new MedicineUsageInput({ medicines }))!;
  expect(form!.productFormItems).toMatchObject([{ ...ordered, surgeryDetail: { name: "切除", type: "急诊" } }]);
});
