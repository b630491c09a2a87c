/*
 * Checks which side's orders mergeOrders returns, and what it tells the doctor, when his sheet and
 * the stored one have both moved on from the sheet that he found. The table runs for each list of
 * forms, since products are paid by line and prescriptions by form. The later tests look at single
 * points: the text of the news, agreed prices beside a paid prescription, and the pharmacy of a
 * line.
 */
import { expect, test } from "vitest";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { OutpatientInvoiceDetail } from "../data/consultation-sheet";
import { formLists, formsOf, linesOfForm } from "../utils/sheet-forms";
import { mergeOrders } from "./merged-orders";

const undone = "已收费，本机的修改未保留";
const here = "已保留本机写的";

// Each letter is a line with its amount, `|` begins another order, `*` means that it was paid. What is infused together, and
// the herbs of a formula, can end otherwise.
const together = ["prescriptionInfusionForms", "prescriptionChineseForms"];
// All rows start from a found sheet of a1b1. With a2b1 against a1b1*, the lines of mine that have
// paid keys read a2b1 and not a1b1, so the stored order comes back and the news says that the
// change is undone.
test.each([
  { mine: "a2b1", theirs: "a1b1", merged: "a2b1" },
  { mine: "a1b1", theirs: "a1b3|c1", merged: "a1b3|c1" },
  { mine: "a2b1c1", theirs: "a2b1c1", merged: "a2b1c1" },
  { mine: "a2b1", theirs: "a1b3", merged: "a2b1", news: here },
  { mine: "a1b1c2", theirs: "a1b1|c1", merged: "a1b1c2", news: here },
  { mine: "", theirs: "a1b3", merged: "", news: here },
  { mine: "a2b1", theirs: "", merged: "a2b1", news: here },
  { mine: "a1b1|c1", theirs: "a1b1*", merged: "a1b1*|c1" },
  { mine: "a1b1c1", theirs: "a1b1*", merged: "a1b1*|c1", whole: "a1b1*" },
  { mine: "a2b1", theirs: "a1b1*", merged: "a1b1*", news: undone },
  { mine: "b1", theirs: "a1b1*", merged: "a1b1*", news: undone },
  { mine: "", theirs: "a1b1*", merged: "a1b1*", news: undone },
  { mine: "a1b1|c1", theirs: "a1b1|c1*", merged: "a1b1|c1*" },
  { mine: "a1b1|c2", theirs: "a1b1|c1*", merged: "a1b1|c1*", news: undone },
  { mine: "a1b2", theirs: "a2b1*", merged: "a2b1*", news: undone },
])("orders of two phones are never mixed: $mine and $theirs", ({ mine, theirs, merged, news = "", whole }) => {
  for (const list of formLists) {
    const linesIn = list === "productForms" ? "productFormItems" : "prescriptionFormItems";
    const sheetOf = (text: string, phone: string) => {
      const forms = text.split("|").filter(Boolean);
      const written = forms.map((form, place) => {
        const chargeStatus = form.endsWith("*") ? 1 : 0;
        const lines = [...form.matchAll(/([a-z])(\d)/g)].map(([, name = "", unitCount]) => {
          const keyId = "ab".includes(name) ? name : phone + name;
          // A line that was added on this phone has no id yet, while a stored one has.
          const id = phone === "mine" && keyId !== name ? undefined : keyId;
          return { id, keyId, chargeStatus, productInfo: { id: name }, unitCount: Number(unitCount) };
        });
        // The first order is the same on both phones, a second one has the key of its phone. That
        // decides how c is seen beside a paid a1b1: in "a1b1c1" it was added to the paid form, in
        // "a1b1|c1" it is an order of its own.
        return { keyId: place === 0 ? "form" : phone, chargeStatus, [linesIn]: lines };
      });
      return JsonMapper.deserialize(OutpatientInvoiceDetail, JSON.parse(JSON.stringify({ [list]: written })));
    };
    const result = mergeOrders(sheetOf(mine, "mine"), sheetOf(theirs, "theirs"), sheetOf("a1b1", ""));
    const texts = formsOf(result.orders).map((form) => {
      const lines = linesOfForm(form).map(({ goodsInfo, unitCount }) => `${goodsInfo!.id}${unitCount}`);
      return lines.join("") + (form.chargeStatus ? "*" : "");
    });
    // Where lines can't be ordered apart, an addition to a paid form is given up as a whole and
    // told as undone. In the other lists c1 moves to a new form without any news.
    const isWhole = together.includes(list) && whole;
    const told = isWhole ? undone : news;
    // The list stands in both arrays so that a failure names it.
    expect([list, texts.join("|")]).toEqual([list, isWhole || merged]);
    expect(result.news.join("\n")).toEqual(told ? expect.stringContaining(told) : "");
  }
});

test("the doctor reads all that gave way", () => {
  const sheetOf = (changes: object) => {
    const line = { id: "line", productInfo: { id: "goods", medicineCadn: "布洛芬", type: 1 }, unit: "盒", ...changes };
    const prescriptionWesternForms = [{ id: "form", prescriptionFormItems: [line] }];
    return JsonMapper.deserialize(OutpatientInvoiceDetail, { prescriptionWesternForms });
  };
  const given = { unitCount: 2, usage: "口服", freq: "tid", dosage: "1", dosageUnit: "片", days: 5 };
  // Both sides differ from the found sheet, so the 3 written here stay and the news spells out the
  // stored line with its 2.
  const { news } = mergeOrders(sheetOf({ unitCount: 3 }), sheetOf(given), sheetOf({}));
  expect(news).toEqual([
    "西药处方在别处也有修改，已保留本机写的。别处写的是：\n布洛芬 2盒，口服，每天3次，5天，每次1片",
  ]);
});

test.each([
  [
    "what is added to a prescription with a price of its own, while that is paid, undoes nothing",
    true,
    [],
    [5, undefined],
  ],
  [
    "a price agreed for a prescription while that is paid is told as undone",
    false,
    [expect.stringContaining(undone)],
    [undefined],
  ],
])("%s", (_, isAdded, told, prices) => {
  const sheetOf = (form: object, ...names: string[]) => {
    const prescriptionFormItems = names.map((name) => ({ keyId: name, productInfo: { id: name } }));
    return JsonMapper.deserialize(OutpatientInvoiceDetail, {
      prescriptionWesternForms: [{ id: "form", keyId: "form", ...form, prescriptionFormItems }],
    });
  };
  const agreed = { expectedTotalPrice: 5 };
  // With the added line, mine has lost the agreed 5. The merge gives it back to the part that is
  // compared with the paid form, so nothing counts as changed, and the new line gets a form
  // without a price: 5 and undefined. In the other case the 5 is the doctor's own change to a paid
  // form, so the stored form without it stays.
  const [mine, found] = isAdded ? [sheetOf({}, "a", "new"), agreed] : [sheetOf(agreed, "a"), {}];
  const { orders, news } = mergeOrders(mine, sheetOf({ ...found, chargeStatus: 1 }, "a"), sheetOf(found, "a"));
  expect(news).toEqual(told);
  expect(formsOf(orders).map(({ expectedTotalPrice }) => expectedTotalPrice)).toEqual(prices);
});

test("a medicine that the doctor has from another pharmacy isn't moved back by what he writes on another phone", () => {
  const sheetOf = (pharmacyNo: number) =>
    JsonMapper.deserialize(OutpatientInvoiceDetail, {
      prescriptionWesternForms: [{ id: "form", prescriptionFormItems: [{ id: "line", pharmacyNo }] }],
    });
  // The merge compares only what counts as written. If the pharmacy weren't part of that, mine
  // would look unchanged and the stored 0 would come back.
  const { orders } = mergeOrders(sheetOf(1), sheetOf(0), sheetOf(0));
  expect(formsOf(orders).flatMap(linesOfForm)).toMatchObject([{ pharmacyNo: 1 }]);
});
