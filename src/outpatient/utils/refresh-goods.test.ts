/*
 * Checks how the lines of a template are brought up to date by `refreshGoodsInfo`. Each test
 * builds forms from JSON, lets the function change them in place, and compares the lines with the
 * example goods that the test host serves. Western, external and product lines are found by the id
 * of their goods, herbs by name. The clinic depends on who is signed in, so tests about several
 * pharmacies sign in again before they refresh.
 */
import { goodsId } from "@service/world/goods/example-goods";
import { signInAs, signOut } from "@testing/sign-in";
import { answerHttp, resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test } from "vitest";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { GoodsType, PharmacyType } from "@/data/goods/goods-types";
import {
  PrescriptionChineseForm,
  PrescriptionExternalForm,
  type PrescriptionFormItem,
  PrescriptionProductForm,
  PrescriptionWesternForm,
} from "../data/prescription/prescription-forms";
import { OutpatientUtils } from "./outpatient-utils";

beforeEach(async () => {
  resetHost();
  await signInAs("doctor");
});
afterEach(signOut);

/**
 * Returns the very line that was refreshed, as the function itself gives nothing back.
 */
async function refreshed(json: object): Promise<PrescriptionFormItem> {
  const form = JsonMapper.deserialize(PrescriptionWesternForm, { prescriptionFormItems: [json] });
  await OutpatientUtils.refreshGoodsInfo([form]);
  return form.prescriptionFormItems![0]!;
}

/**
 * An id that the service doesn't know, so the lookup returns no record for it.
 */
const gone = { id: "gone", packagePrice: 9, medicineCadn: "停产药" };
/**
 * The price of 0.01 is out of date on purpose: a result like 12.8 can only come from the lookup.
 */
const record = (key: Parameters<typeof goodsId>[0]) => ({ id: goodsId(key), packagePrice: 0.01 });

// A line whose unit isn't sold loses unit and price together, since a price without its unit means
// nothing. "贴" passes by a rule of its own for treatments. The dosage unit is judged apart from
// the selling unit, so "ml" goes while a sellable box would stay. Goods that are gone take another
// path: the line keeps its units, but loses the ids and has its prices set to 0.
test.each([
  ["today's price", { productInfo: record("amoxicillin"), unit: "盒" }, { unit: "盒", unitPrice: 12.8 }],
  [
    "no unit that isn't sold any more",
    { productInfo: record("amoxicillin"), unit: "瓶", unitPrice: 3, useDismounting: 1 },
    { unit: undefined, unitPrice: undefined, useDismounting: 0 },
  ],
  [
    "no pieces of a package that isn't opened any more",
    { productInfo: record("cefixime"), unit: "盒", unitPrice: 3, useDismounting: 1 },
    { unit: undefined, unitPrice: undefined },
  ],
  [
    "its plasters, though treatments are sold by the time",
    { productInfo: record("acupuncture"), unit: "贴" },
    { unit: "贴", unitPrice: 80 },
  ],
  ["a dose as the goods has it", { productInfo: record("amoxicillin"), dosageUnit: "ml" }, { dosageUnit: undefined }],
  ["drops", { productInfo: record("eyeDrops"), usage: "滴眼", dosageUnit: "滴" }, { dosageUnit: "滴" }],
  ["a dose without measure", { productInfo: record("amoxicillin"), dosageUnit: "适量" }, { dosageUnit: "适量" }],
  [
    "what it was, but no goods, when that is gone",
    { productInfo: gone, goodsId: "gone", productId: "gone", unit: "盒", unitPrice: 9, dosageUnit: "ml" },
    { unit: "盒", dosageUnit: "ml", unitPrice: 0, piecePrice: 0, goodsId: undefined, goodsInfo: { id: undefined } },
  ],
])("a template's line has %s", async (_, json, expected) => {
  expect(await refreshed(json)).toMatchObject(expected);
});

// Equal ids are asked for once, so both lines get the same record from the service. Each must
// receive a copy with its own key; with a shared record, the second key would overwrite the first
// and both would read "b".
test("two lines of one goods don't share its record, and keep their keys", async () => {
  const items = ["a", "b"].map((keyId) => ({ keyId, productInfo: { ...record("acupuncture"), keyId } }));
  const form = JsonMapper.deserialize(PrescriptionProductForm, { productFormItems: items });
  await OutpatientUtils.refreshGoodsInfo([form]);
  expect(form.productFormItems!.map(({ goodsInfo }) => [goodsInfo?.keyId, goodsInfo?.name])).toEqual([
    ["a", "针刺治疗"],
    ["b", "针刺治疗"],
  ]);
});

test("herbs are found by their names, as pieces or as granules", async () => {
  // The lines carry no id, only names. The form's specification decides which goods a name stands
  // for, so the same 黄芪 leads to two records.
  const herbal = (specification?: string) =>
    JsonMapper.deserialize(PrescriptionChineseForm, {
      specification,
      prescriptionFormItems: [
        { displayName: "黄芪", unit: "g", unitCount: 15 },
        { displayName: "生姜", unitCount: 9 },
      ],
    });
  const [pieces, granules] = [herbal(), herbal("颗粒")];
  await OutpatientUtils.refreshGoodsInfo([pieces, granules]);
  const [found, unknown] = pieces.prescriptionFormItems!;
  // The amount of 15 is the doctor's and survives, while price and stock come from the goods. The
  // line named no pharmacy and takes number 0 from the first one that has the herb. Results are
  // matched to lines by `keyId`, which the goods' record takes over.
  expect(found).toMatchObject({
    goodsId: goodsId("astragalus"),
    type: GoodsType.medicine,
    cMSpec: "中药饮片",
    unitPrice: 0.12,
    unitCount: 15,
    pharmacyNo: 0,
    stockPieceCount: expect.any(Number),
    goodsInfo: { keyId: found!.keyId },
  });
  // An unknown herb is left as it was, ready to be replaced by hand.
  expect(unknown).toMatchObject({ displayName: "生姜", unitCount: 9, goodsId: undefined });
  expect(granules.prescriptionFormItems![0]).toMatchObject({ goodsId: goodsId("astragalusGranule"), unitPrice: 0.62 });
});

test("a herb is shown with the stock of its line's pharmacy, else of the first that has it", async () => {
  await signInAs("travellingDoctor", "lakeside");
  // Pharmacy 1 has the herb and is kept. Pharmacy 7 isn't in the list, so that line moves to the
  // first entry, number 0.
  const lines = [{ pharmacyNo: 1 }, { pharmacyNo: 7 }].map((pharmacy) => ({ displayName: "黄芪", ...pharmacy }));
  const form = JsonMapper.deserialize(PrescriptionChineseForm, { prescriptionFormItems: lines });
  await OutpatientUtils.refreshGoodsInfo([form]);
  const rooms = form.prescriptionFormItems![0]!.goodsInfo!.pharmacyGoodsStockList!;
  // Fixes the order of the list, on which the positions used below depend.
  expect(rooms.map(({ pharmacyNo }) => pharmacyNo)).toEqual([0, 1]);
  expect(form.prescriptionFormItems).toMatchObject([
    { pharmacyNo: 1, stockPieceCount: rooms[1]!.stockPieceCount },
    { pharmacyNo: 0, stockPieceCount: rooms[0]!.stockPieceCount },
  ]);
});

test("when one of the lookups fails, no line changes", async () => {
  // The goods are a copy, because a refresh that did write to them would otherwise change the
  // expected value too.
  const western = JsonMapper.deserialize(PrescriptionWesternForm, {
    prescriptionFormItems: [{ productInfo: { ...gone }, unitPrice: 9 }],
  });
  const herbal = JsonMapper.deserialize(PrescriptionChineseForm, { prescriptionFormItems: [{ displayName: "黄芪" }] });
  // Only the search by name fails. The other answer is an empty list, which alone would make the
  // western line forget its goods and turn its price of 9 into 0. That it doesn't shows that all
  // lookups finish before the first line is written.
  answerHttp(({ url }) =>
    url.includes("by-name") ? { status: 500 } : { text: JSON.stringify({ data: { list: [] } }) },
  );
  await expect(OutpatientUtils.refreshGoodsInfo([western, herbal])).rejects.toThrow();
  expect(western.prescriptionFormItems).toMatchObject([{ productInfo: gone, unitPrice: 9 }]);
});

test("the stock is that of the pharmacy which the line names; treatments name none", async () => {
  await signInAs("owner", "single");
  const json = (place: object) => {
    const productInfo = { id: goodsId("amoxicillin", "single") };
    return { prescriptionFormItems: [{ productInfo, unit: "盒", ...place }] };
  };
  // The partner's pharmacy 10 needs a request of its own, while the other three lines share one to
  // the clinic. The line without a pharmacy takes the goods' own stock.
  const places = [{ pharmacyNo: 0 }, { pharmacyNo: 10, pharmacyType: PharmacyType.coClinic }, {}, { pharmacyNo: 7 }];
  const forms = places.map((place) => JsonMapper.deserialize(PrescriptionExternalForm, json(place)));
  await OutpatientUtils.refreshGoodsInfo(forms);
  const stocks = forms.map(({ prescriptionFormItems: [line] = [] }) => {
    // Line and goods both hold the stock and must agree, whichever way it was set.
    expect(line!.stockPackageCount).toBe(line!.goodsInfo!.stockPackageCount);
    return line!.goodsInfo!.stockPackageCount!;
  });
  // The stocks come in the order of `places`.
  const [own, partner, usual, unknown] = stocks as [number, number, number, number];
  expect(own).toBeGreaterThan(0);
  expect(partner).toBeGreaterThan(own);
  // An unknown pharmacy gives 0 here, unlike herbs, which move on to another pharmacy.
  expect([usual, unknown]).toEqual([own, 0]);
});
