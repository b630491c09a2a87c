/*
 * Checks which groups and frequencies mergeOrders leaves when two phones have changed one
 * prescription. Each test has a sheetOf that turns a short notation into a sheet. The merge gets
 * the versions as here, there and found, in this order, and the first form of its result is read
 * back and compared with what is expected.
 */
import { expect, test } from "vitest";
import { maxGroupId } from "@/charge/data/charge-codes";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { OutpatientInvoiceDetail } from "../data/consultation-sheet";
import { groupOf } from "../utils/line-groups";
import { formsOf, linesOfForm } from "../utils/sheet-forms";
import { mergeOrders } from "./merged-orders";

// Each letter is a medicine, `|` begins the next group, and what stands behind a comma is in none.
test.each([
  { list: "prescriptionWesternForms", found: ",abcd", here: "ab,cd", there: "cd,ab", merged: "cd|ab" },
  { list: "prescriptionWesternForms", found: ",abc", here: "ab,c", there: "bc,a", merged: "c|ab" },
  { list: "prescriptionWesternForms", found: "ab|cd", here: "cd,ab", there: "abx|cd", merged: "x|cd,ab" },
  { list: "prescriptionWesternForms", found: ",a", here: ",ax", there: "ax", merged: "a,x" },
  { list: "prescriptionInfusionForms", found: "a|b", here: "b", there: "a|bx", merged: "bx" },
  { list: "prescriptionInfusionForms", found: "a|b", here: "a|bx", there: "b", merged: "bx" },
  { list: "prescriptionInfusionForms", found: "a", here: "a|xy", there: "a|xz", merged: "a|xz|xy" },
  { list: "prescriptionInfusionForms", found: "a", here: "a|xy", there: "a|xyz", merged: "a|xyz" },
  { list: "prescriptionInfusionForms", found: "a", here: "a|y|xz", there: "a|xz", merged: "a|xz|y" },
])(
  "medicines stay with those that a phone has put them to: $here and $there",
  ({ list, found, here, there, merged }) => {
    const sheetOf = (text: string, phone = "") => {
      // An empty part gives no lines: ",abcd" has no groups and four loose medicines, whose
      // groupId stays undefined.
      const [groups, others = ""] = text.split(",");
      const named = (names: string, groupId?: number) =>
        [...names].map((name) => {
          // The letters a to d have the same key in all versions, so they are the same lines
          // everywhere. Any other letter is new, and its key differs by phone and group: x in the
          // second group is "here2x" on one and "there2x" on the other.
          const keyId = "abcd".includes(name) ? name : phone + groupId + name;
          return { keyId, productInfo: { id: name }, groupId };
        });
      const prescriptionFormItems = [
        ...groups!.split("|").flatMap((names, place) => named(names, place + 1)),
        ...named(others),
      ];
      return JsonMapper.deserialize(OutpatientInvoiceDetail, { [list]: [{ keyId: "form", prescriptionFormItems }] });
    };
    const [form] = formsOf(mergeOrders(sheetOf(here, "here"), sheetOf(there, "there"), sheetOf(found)).orders);
    const lines = linesOfForm(form!);
    // Names are sorted, so the order of lines within a group doesn't count.
    const namesIn = (number: number) => {
      const members = lines.filter((line) => groupOf(line) === number);
      return members
        .map(({ goodsInfo }) => goodsInfo!.id)
        .toSorted()
        .join("");
    };
    // A number without lines is passed over, so a gap between the groups isn't seen.
    const groups = [1, 2, 3].map(namesIn).filter(Boolean).join("|");
    expect([groups, namesIn(maxGroupId)].filter(Boolean).join()).toBe(merged);
  },
);

test.each([
  { here: { a: "bid", b: "bid" }, there: { b: "tid" } },
  { here: { b: "tid" }, there: { a: "bid", b: "bid" } },
])("what is grouped with a medicine is taken as often as another phone says of that: $here $there", (changes) => {
  const sheetOf = (freqs: { a?: string; b?: string }) => {
    // A frequency for a also puts both medicines into group 1. The version without one, and the
    // found sheet, leave them loose.
    const groupId = freqs.a ? 1 : undefined;
    const lines = Object.entries({ a: "qd", b: "bid", ...freqs }).map(([id, freq]) => ({ id, freq, groupId }));
    return JsonMapper.deserialize(OutpatientInvoiceDetail, {
      prescriptionWesternForms: [{ keyId: "form", prescriptionFormItems: lines }],
    });
  };
  const [form] = formsOf(mergeOrders(sheetOf(changes.here), sheetOf(changes.there), sheetOf({})).orders);
  expect(linesOfForm(form!).map(({ freq }) => freq)).toEqual(["tid", "tid"]);
});
