/*
 * Takes goods from a sheet to the goods picker and back, and checks which lines are added,
 * changed, removed or left alone. A test changes the picks in a callback of usePicker, which
 * converts the sheet before it and saves the result after it. The catalogue is loaded once, and
 * each pick gets its own record from it. Results are mostly compared as short texts per form, in
 * the order of the sheet.
 */
import { type GoodsKey, goodsId } from "@service/world/goods/example-goods";
import { signInAs } from "@testing/sign-in";
import { beforeAll, expect, test } from "vitest";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { GoodsAgent } from "@/data/goods/goods-agent";
import { GoodsInfo } from "@/data/goods/goods-info";
import { userCenter } from "@/user-center/user-center";
import { ChargeSourceFormType } from "../data/charge-codes";
import { type ChargeFormItem, ChargeInvoiceDetailData } from "../data/charge-records";
import { type DirectChargeMedicineAddInfo, DirectChargeUsage } from "../data/picked-goods";
import { addMedicinesToChargeInvoice, toDirectChargeMedicineAddInfo } from "./sheet-goods";

const { westernPrescription, chinesePrescription, treatment } = ChargeSourceFormType;
let catalogue: GoodsInfo[];

/** The clinic 湖滨诊所 has a separate pharmacy for herbs. */
beforeAll(async () => {
  await signInAs("manager", "lakeside");
  await userCenter.getInventoryChainConfig();
  const keys: GoodsKey[] = ["amoxicillin", "ibuprofen", "astragalus", "angelica", "astragalusGranule", "massage"];
  catalogue = await GoodsAgent.searchGoodsByIds({ goodsIds: keys.map((key) => goodsId(key, "lakeside")) });
});

/** Returns a new record each time, as a search does. */
const find = (key: GoodsKey) =>
  JsonMapper.deserialize(GoodsInfo, catalogue.find(({ id }) => id === goodsId(key, "lakeside"))!);

/**
 * The same record goes into the list and serves as the key of its count, because saving looks the
 * count up by the record.
 */
function add(picks: DirectChargeMedicineAddInfo, key: GoodsKey, count: number, unit?: string): void {
  const goods = find(key);
  picks.goods.push(goods);
  picks.inputCounts.set(goods, new DirectChargeUsage(unit ?? goods.unitPreferPackage, count));
}

/** Opens the picker with the sheet's goods, and saves what was done there. */
function usePicker(sheet: ChargeInvoiceDetailData, change: (picks: DirectChargeMedicineAddInfo) => void): void {
  const picks = toDirectChargeMedicineAddInfo(sheet);
  change(picks);
  // Has to be read before saving, by the same localAdd rule as the conversion. Saving removes a
  // line that is listed here if its goods are no longer picked.
  const oldChargeFormItems = itemsOf(sheet).filter(({ localAdd }) => localAdd);
  addMedicinesToChargeInvoice({ detailData: sheet, medicines: picks, oldChargeFormItems });
}

const itemsOf = (sheet: ChargeInvoiceDetailData): ChargeFormItem[] =>
  (sheet.chargeForms ?? []).flatMap(({ chargeFormItems = [] }) => chargeFormItems);
const summaryOf = (sheet: ChargeInvoiceDetailData) =>
  (sheet.chargeForms ?? []).map(({ sourceFormType, chargeFormItems = [] }) => [
    sourceFormType,
    ...chargeFormItems.map(({ name, unitCount, unit, doseCount }) => `${name} ${unitCount}${unit} ×${doseCount}`),
  ]);

test("picked goods stand on forms of their kind, with price and pharmacy", () => {
  const sheet = new ChargeInvoiceDetailData();
  usePicker(sheet, (picks) => {
    // Only herbs take these doses, the other lines stay at 1.
    picks.dosageCount = 7;
    add(picks, "amoxicillin", 2);
    add(picks, "astragalus", 15);
    add(picks, "massage", 3);
    // Sold by the piece, so the line gets the piece price and is marked as dismounted.
    add(picks, "ibuprofen", 5, "粒");
    add(picks, "astragalusGranule", 4);
    add(picks, "angelica", 10);
  });
  // Ibuprofen and angelica join the forms that earlier picks have opened. The granules have
  // another specification than the sliced herbs, so they need a second herbal form.
  expect(summaryOf(sheet)).toEqual([
    [westernPrescription, "阿莫西林胶囊 2盒 ×1", "布洛芬缓释胶囊(舒宁) 5粒 ×1"],
    [chinesePrescription, "黄芪 15g ×7", "当归 10g ×7"],
    [treatment, "推拿治疗 3次 ×1"],
    [chinesePrescription, "黄芪 4g ×7"],
  ]);
  const [amoxicillin, ibuprofen, astragalus] = itemsOf(sheet);
  expect(amoxicillin).toMatchObject({ localAdd: true, unitPrice: 13.8, useDismounting: 0, pharmacyName: "西药房" });
  expect(ibuprofen).toMatchObject({ useDismounting: 1, unitPrice: ibuprofen!.goodsInfo!.piecePrice });
  expect(astragalus).toMatchObject({ pharmacyNo: 1, pharmacyName: "中药房" });
  expect(sheet.chargeForms![1]).toMatchObject({ specification: "中药饮片", pharmacyNo: 1 });
});

test("the picker's changes reach the lines with which it opened, and no others", () => {
  // The form has an id and its line isn't marked as localAdd. So the line isn't passed to the
  // picker, and new goods of the same type go to a form of their own.
  const sheet = JsonMapper.deserialize(ChargeInvoiceDetailData, {
    chargeForms: [
      {
        id: "doctor's",
        sourceFormType: westernPrescription,
        chargeFormItems: [{ id: "1", name: "泼尼松片", unitCount: 1, unit: "瓶", doseCount: 1 }],
      },
    ],
  });
  usePicker(sheet, (picks) => {
    add(picks, "amoxicillin", 2);
    add(picks, "ibuprofen", 1);
    add(picks, "massage", 1);
  });
  const [, amoxicillin] = itemsOf(sheet);
  Object.assign(amoxicillin!, { remark: "饭后", expectedTotalPrice: 20, unitPrice: 10 });

  usePicker(sheet, (picks) => {
    // goods that were removed and chosen again keep their line
    picks.goods = picks.goods.filter(({ id }) => id === goodsId("ibuprofen", "lakeside"));
    // This fresh record doesn't have the line's key, so the line is found by the product's id
    // instead.
    add(picks, "amoxicillin", 3);
  });
  // The massage wasn't picked again, so its line is removed, and its empty form with it.
  expect(summaryOf(sheet).map(([, ...lines]) => lines)).toEqual([
    ["泼尼松片 1瓶 ×1"],
    ["阿莫西林胶囊 3盒 ×1", "布洛芬缓释胶囊(舒宁) 1盒 ×1"],
  ]);
  expect(itemsOf(sheet)[1]).toBe(amoxicillin);
  // The total of 20 was agreed on for 2 boxes and is dropped with the change to 3, while the unit
  // price of 10 is kept as the expected one.
  expect(amoxicillin).toMatchObject({ remark: "饭后", expectedUnitPrice: 10, expectedTotalPrice: undefined });
});

test("each herbal form keeps its doses until they are changed, and a copied formula stays by itself", () => {
  const sheet = new ChargeInvoiceDetailData();
  const doses = () => sheet.chargeForms!.map(({ doseCount }) => doseCount);
  const copy = (dosageCount: number) => {
    const medicines = toDirectChargeMedicineAddInfo(new ChargeInvoiceDetailData());
    medicines.dosageCount = dosageCount;
    add(medicines, "astragalus", 15);
    const oldChargeFormItems = itemsOf(sheet);
    // When copying, the old lines are neither updated nor removed, and herbs only join forms that
    // were created in the same call. That is why the third copy gets its own form, although its
    // doses and specification equal the second's.
    addMedicinesToChargeInvoice({ detailData: sheet, medicines, oldChargeFormItems, copyAddMedicine: true });
  };
  copy(7);
  copy(3);
  copy(3);
  expect(doses()).toEqual([7, 3, 3]);
  const picks = toDirectChargeMedicineAddInfo(sheet);
  // which is also what the picker charges for them
  expect(picks.goods.map((goods) => picks.dosesOf(goods))).toEqual([7, 3, 3]);
  // The picker opens with the 3 doses of the last herbal form. Saving the same number counts as no
  // change, so the first form keeps its 7.
  usePicker(sheet, (picks) => add(picks, "massage", 1));
  expect(doses()).toEqual([7, 3, 3, 1]);
  const { processInfo } = sheet.createDecoctionForm(sheet.chargeForms![0]!.keyId);
  // 2 bags for each of the 7 doses make 14.
  Object.assign(processInfo!, { processBagUnitCount: 2, totalProcessCount: 14 });
  usePicker(sheet, (picks) => {
    // Differs from the 3 with which the picker opened, so it applies to all three herbal forms.
    picks.dosageCount = 5;
  });
  expect(doses().slice(0, 4)).toEqual([5, 5, 5, 1]);
  // The bags follow the doses: 2 × 5 = 10.
  expect(processInfo).toMatchObject({ totalProcessCount: 10 });
});

test("lines that the service knows, or that an outside pharmacy supplies, aren't passed to the picker", () => {
  const line = { productInfo: { id: "1" }, unit: "g", unitCount: 10, doseCount: 7 };
  // The first line lacks localAdd. The other two have it, but their forms belong to outside
  // pharmacies.
  const sheet = JsonMapper.deserialize(ChargeInvoiceDetailData, {
    chargeForms: [
      { sourceFormType: chinesePrescription, chargeFormItems: [line] },
      { sourceFormType: chinesePrescription, pharmacyType: 2, chargeFormItems: [{ ...line, localAdd: true }] },
      { sourceFormType: ChargeSourceFormType.airPharmacy, chargeFormItems: [{ ...line, localAdd: true }] },
    ],
  });
  // The first form is still visited, and without a picked line its doses fall back to 1.
  expect(toDirectChargeMedicineAddInfo(sheet)).toMatchObject({ goods: [], dosageCount: 1 });
  const { goods, inputCounts, dosageCount } = toDirectChargeMedicineAddInfo(sheet, false);
  // Dropping the localAdd rule lets in the first line only, as the outside pharmacies are left out
  // in either case.
  expect([goods.length, inputCounts.get(goods[0]!), dosageCount]).toEqual([1, { unit: "g", count: 10 }, 7]);
});
