/*
 * Checks how orders are added, replaced, bargained for, copied and sent, and above all what
 * happens to ids, groups and agreed prices on the way. Sheets are built from plain objects through
 * JsonMapper, so they hold real model instances. Most functions change the sheet that they are
 * given, and the tests then look at that same sheet. Every test begins with a reset host and a
 * signed-in doctor.
 */
import { goodsId } from "@service/world/goods/example-goods";
import { signInAs, signOut } from "@testing/sign-in";
import { resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test } from "vitest";
import { ChargeSourceFormType } from "@/charge/data/charge-codes";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { MedicineAddGroup } from "@/outpatient/data/medicine/medicine-add-group";
import { MedicineUsageInput } from "@/outpatient/data/medicine/medicine-usage-params";
import { PrescriptionTemplateInfo } from "@/outpatient/data/prescription/prescription-templates";
import { userCenter } from "@/user-center/user-center";
import { OutpatientInvoiceDetail } from "../data/consultation-sheet";
import { priceOfSheet } from "../utils/sheet-forms";
import { takePrices } from "./calculated-prices";
import { copiedForms, sheetToSend } from "./copied-forms";
import { changeSince } from "./merged-orders";
import { addForms, changeOrders, identify, putProducts, takeBargained } from "./sheet-orders";

beforeEach(async () => {
  resetHost();
  await signInAs("doctor");
});
afterEach(signOut);

const sheetOf = (json: object) => JsonMapper.deserialize(OutpatientInvoiceDetail, json);
/**
 * Without an id the medicine is known by its name alone, like one that was written by hand.
 */
const medicine = (id: string | undefined, name: string, others = {}) => ({
  productInfo: { id, medicineCadn: name, type: 1 },
  ...others,
});
const names = (lines: { goodsInfo?: { displayName: string } | undefined }[] | undefined) =>
  lines?.map(({ goodsInfo }) => goodsInfo?.displayName);

test("a template's medicines join a prescription that can still be changed, each once", () => {
  const sheet = sheetOf({
    prescriptionWesternForms: [
      { chargeStatus: 1, prescriptionFormItems: [medicine("p", "已付")] },
      { prescriptionFormItems: [medicine("a", "甲", { groupId: 1 }), medicine(undefined, "乙")] },
    ],
  });
  const group = { groupId: 1 };
  // The first two are in the open prescription already, 甲 by its id and 乙 by its name, as the line
  // there has no id. The second 甲 has another id and 已付 is only in the paid prescription, so both
  // are added.
  const lines = [medicine("a", "甲"), medicine("b", "乙"), medicine("c", "甲", group), medicine("p", "已付", group)];
  const template = JsonMapper.deserialize(PrescriptionTemplateInfo, {
    prescriptionWesternForms: [{ prescriptionFormItems: lines }],
    prescriptionChineseForms: [{ prescriptionFormItems: [medicine("h", "甘草")] }, { prescriptionFormItems: [] }],
  });
  addForms(sheet, template, true);
  const [paid, open] = sheet.prescriptionWesternForms!;
  expect(names(paid!.prescriptionFormItems)).toEqual(["已付"]);
  // The template's group 1 becomes 2, because 甲 has number 1 in the open prescription. With its
  // old number the added medicines would have joined that group.
  expect(names(open!.prescriptionFormItems)).toEqual(["甲", "乙", "甲", "已付"]);
  // medicines of one group stay together, and no others join them
  expect(open!.prescriptionFormItems!.map(({ groupId }) => groupId)).toEqual([1, undefined, 2, 2]);
  expect(sheet.prescriptionChineseForms).toHaveLength(1);
});

test("the products' editor takes nothing away that is paid, and nothing new in silence, lines keep their ids, and one bargains anew", () => {
  const { treatment, examination } = ChargeSourceFormType;
  const line = (id: string, type: number, others = {}) => ({ id, keyId: id, type, productInfo: { type }, ...others });
  // This has to be on the kept line still after the products were put anew.
  const unshown = { examinationSheetId: "7" };
  const bargained = { expectedTotalPrice: 50 };
  const sheet = sheetOf({
    ...bargained,
    prescriptionWesternForms: [{ ...bargained, prescriptionFormItems: [medicine("a", "甲", bargained)] }],
    productForms: [
      {
        keyId: "1",
        chargeStatus: 1,
        sourceFormType: treatment,
        productFormItems: [line("paid", 4, { chargeStatus: 1 })],
      },
      {
        keyId: "2",
        sourceFormType: treatment,
        productFormItems: [line("kept", 4, unshown), line("gone", 4)],
      },
      { keyId: "3", sourceFormType: examination, productFormItems: [line("gone too", 3)] },
    ],
  });
  identify(sheet);
  // The copy is taken before the new product is added. So the sheet no longer equals what was
  // opened, and changeSince has to merge instead of changing the sheet directly.
  const opened = JsonMapper.copy(sheet);
  addForms(
    sheet,
    sheetOf({
      productForms: [{ sourceFormType: examination, productFormItems: [line("new", 3, { displayName: "新项目" })] }],
    }),
    false,
  );
  // The editor's choice holds just this one line. What is open and not in it, "gone" and "gone
  // too", is thereby removed, while "paid" stays without being chosen.
  const kept = sheet.productForms![1]!.productFormItems!.slice(0, 1);
  const medicines = MedicineAddGroup.fromFormItems(kept);
  medicines[0]!.inputUsages.get(medicines[0]!.selectedMedicines[0]!)!.expectedTotalPrice = 60;
  // The change has to be made on the sheet that is passed in. Here that is a copy of the opened
  // one, which is merged with the current sheet afterwards.
  const news = changeSince(sheet, opened, (one) => putProducts(one, new MedicineUsageInput({ medicines })));
  // 新项目 came after the opening, so the edited version doesn't have it and it gives way. The doctor
  // is told of it by name.
  expect(news).toEqual([expect.stringContaining("新项目")]);
  const ids = sheet.productForms!.map(({ keyId, productFormItems }) => [keyId, productFormItems!.map(({ id }) => id)]);
  expect(ids).toEqual([
    ["1", ["paid"]],
    ["2", ["kept"]],
  ]);
  expect(sheet.productForms![1]!.productFormItems).toMatchObject([{ ...unshown, expectedTotalPrice: 60 }]);
  const [western] = sheet.prescriptionWesternForms!;
  const others = [sheet, western, western!.prescriptionFormItems![0]];
  // The 50 agreed for the sheet, the prescription and its medicine are all gone once the product
  // has its new price of 60.
  expect(others.map((part) => part!.expectedTotalPrice)).toEqual([undefined, undefined, undefined]);
});

test("a bargain changes neither what was paid meanwhile nor what was added", () => {
  const form = (keyId: string, others = {}) => ({ keyId, prescriptionFormItems: [medicine(keyId, keyId)], ...others });
  const bargained = { expectedTotalPrice: 50 };
  const sheet = sheetOf({ prescriptionWesternForms: [form("open"), form("paid", { chargeStatus: 1 }), form("new")] });
  // The bargain brings 50 for "open" and for "paid", but the latter has been charged by now and
  // takes nothing. "new" was not part of the bargain and stays without a price.
  takeBargained(sheet, sheetOf({ prescriptionWesternForms: [form("open", bargained), form("paid", bargained)] }));
  expect(sheet.prescriptionWesternForms!.map(({ keyId, expectedTotalPrice }) => [keyId, expectedTotalPrice])).toEqual([
    ["open", 50],
    ["paid", undefined],
    ["new", undefined],
  ]);
});

test("an earlier prescription comes without what was paid for it, and its skin tests are to be done again", async () => {
  const charged = { id: "1", chargeStatus: 1, totalPrice: 9, isTotalPriceChanged: 1, expectedTotalPrice: 9 };
  const productInfo = { id: goodsId("amoxicillin") };
  const line = { ...charged, productInfo, unit: "盒", unitCount: 2, ast: 1, astResult: { result: "阴性" } };
  const past = sheetOf({ prescriptionWesternForms: [{ ...charged, prescriptionFormItems: [line] }] });
  const [form] = (await copiedForms(past)).prescriptionWesternForms!;
  const fresh = { id: undefined, chargeStatus: undefined, totalPrice: undefined, expectedTotalPrice: undefined };
  expect(form).toMatchObject(fresh);
  // The amount and the value of ast are taken over, but the result of the earlier test is not.
  expect(form!.prescriptionFormItems).toMatchObject([{ ...fresh, unitCount: 2, ast: 1, astResult: undefined }]);
});

test("copied granules are counted as the clinic and the pharmacy count them now", async () => {
  await userCenter.getClinicChainBasicConfig();
  // These belong to the earlier order and must not come along with the copy.
  const ofThen = { sort: 3, totalPrice: 99, batchInfos: [{ batchId: "1" }] };
  const copy = async (form: object) => {
    const granule = {
      displayName: "黄芪",
      unit: "g",
      unitCount: 10,
      ...ofThen,
      productInfo: { id: goodsId("astragalusGranule") },
    };
    const source = { specification: "中药颗粒", prescriptionFormItems: [granule], ...form };
    const template = JsonMapper.deserialize(PrescriptionTemplateInfo, { prescriptionChineseForms: [source] });
    return (await copiedForms(template)).prescriptionChineseForms!;
  };
  const deliveryInfo = { id: "1", addressDetail: "文三路", deliveryOrderNo: "7700" };
  // With rule 0 the 10 written as unitCount moves to eqUnitCount, and with rule 1, below, it stays
  // where it is. In both cases the other count is left undefined.
  const [asHerbs] = await copy({ eqConversionRule: 0, processPrice: 30, deliveryInfo });
  // The address is still of use for a new order, the number of the former parcel is not.
  const parcel = { addressDetail: "文三路", deliveryOrderNo: undefined };
  expect(asHerbs).toMatchObject({ processPrice: undefined, deliveryInfo: parcel });
  expect(asHerbs!.prescriptionFormItems).toMatchObject([{ eqUnitCount: 10, unitCount: undefined }]);
  // The source has no coefficient, so a positive one can only have come in while copying.
  expect(asHerbs!.prescriptionFormItems![0]!.eqCoefficient).toBeGreaterThan(0);
  const today = { sort: undefined, totalPrice: undefined, batchInfos: undefined };
  expect(asHerbs!.prescriptionFormItems).toMatchObject([today]);
  const [asGranules] = await copy({ eqConversionRule: 1 });
  expect(asGranules!.prescriptionFormItems).toMatchObject([{ unitCount: 10, eqUnitCount: undefined }]);

  // The two forms differ only in pharmacyType. The coefficient is sent for the first and left out
  // for the one with type 1.
  const sheet = sheetOf({ prescriptionChineseForms: [asHerbs, { ...asHerbs, pharmacyType: 1 }] });
  const sent = sheetToSend(sheet).prescriptionChineseForms!.map(
    (form) => form.prescriptionFormItems![0]!.eqCoefficient,
  );
  expect(sent).toEqual([expect.any(Number), undefined]);
});

test("a bargain holds until something else is ordered", () => {
  const bargained = { expectedTotalPrice: 50 };
  const form = (keyId: string) => ({ keyId, ...bargained, prescriptionFormItems: [medicine(keyId, keyId)] });
  const herbs = { keyId: "herbs", prescriptionFormItems: [] };
  const prescriptionWesternForms = [form("a"), form("b")];
  const sheet = sheetOf({ ...bargained, prescriptionWesternForms, prescriptionChineseForms: [herbs] });
  const [first, second] = sheet.prescriptionWesternForms!;
  // Reads the three prices anew at each call. The first form is held here, so it can be read even
  // after it was taken off the sheet.
  const prices = () => [sheet, first, second].map((part) => part!.expectedTotalPrice);
  // A remark on a line changes nothing that is priced, so all three bargains hold.
  changeOrders(sheet, () => {
    first!.prescriptionFormItems![0]!.specialRequirement = "饭后";
  });
  expect(prices()).toEqual([50, 50, 50]);
  // Another way of use for the herbs ends the bargain for the whole sheet, but not those of the
  // two western prescriptions.
  changeOrders(sheet, () => {
    sheet.prescriptionChineseForms![0]!.usageType = 1;
  });
  expect(prices()).toEqual([undefined, 50, 50]);
  // A new amount ends the bargain of its own prescription and leaves that of the other.
  changeOrders(sheet, () => {
    first!.prescriptionFormItems![0]!.unitCount = 2;
  });
  expect(prices()).toEqual([undefined, undefined, 50]);
  // The sheet gets a bargain again, this time with its adjustment and the part of it on a line.
  // Removing the first prescription has to clear all of these, while the second keeps the 50 that
  // was agreed for itself alone.
  Object.assign(sheet, { expectedTotalPrice: 50, adjustmentFee: -10 });
  Object.assign(second!.prescriptionFormItems![0]!, { sheetFlatPrice: -10 });
  changeOrders(sheet, () => sheet.prescriptionWesternForms!.shift());
  expect(prices()).toEqual([undefined, undefined, 50]);
  expect([sheet.adjustmentFee, second!.prescriptionFormItems![0]!.sheetFlatPrice]).toEqual([undefined, undefined]);
});

test("what was agreed before the first payment is still part of the total when more is ordered", () => {
  const paid = { keyId: "paid", totalPrice: 80, chargeStatus: 1, productFormItems: [{ keyId: "line" }] };
  // The 90 agreed on is 15 for registration and 80 for the products, less 5.
  const sheet = sheetOf({ registrationFee: 15, expectedTotalPrice: 90, adjustmentFee: -5, productForms: [paid] });
  const added = sheetOf({ adjustmentFee: 0, productForms: [{ keyId: "new", totalPrice: 60, productFormItems: [{}] }] });
  changeOrders(sheet, () => sheet.productForms!.push(added.productForms![0]!));
  // The new prices come with an adjustment of 0, yet the earlier -5 must still count: 15 + 80 + 60
  // - 5 is 150. If it were dropped, the total would be 155.
  takePrices(sheet, added);
  expect([priceOfSheet(sheet), sheetToSend(sheet).expectedTotalPrice]).toEqual([150, 150]);
});
