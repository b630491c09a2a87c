/*
 * Checks the rules for the lines of an external treatment on objects built in memory, without
 * opening a page. The functions that calculate and number change the line or form they are given,
 * so those tests call them and then read the same object again. The functions for points return a
 * result, which is compared directly. The objects carry just the fields that a rule reads.
 */
import { expect, test } from "vitest";
import { GoodsInfo } from "@/data/goods/goods-info";
import { GoodsType } from "@/data/goods/goods-types";
import {
  type AcuPointsItem,
  PrescriptionExternalForm,
  PrescriptionFormItem,
} from "../data/prescription/prescription-forms";
import { findPoints } from "./acupoint-search";
import { AcuPointsId, calculationUnitCount, countedByHand, identify, mergePoints, pointOf } from "./external-lines";

const lineOf = (details: Partial<PrescriptionFormItem>) => Object.assign(new PrescriptionFormItem(), details);
const points = (...positions: string[]): AcuPointsItem[] => positions.map((position) => ({ position }));

// In the first row the points count 2 + 2 + 1 = 5, and a dosage of 2 makes 10. Without points the
// factor is 1, so a dosage of 3 stays 3, while a missing dosage makes the amount 0.
test.each<[Partial<PrescriptionFormItem>, number | undefined]>([
  [{ acupoints: points("双", "双", "单"), dosage: "2" }, 10],
  [{ acupoints: points("双", "单"), dosage: "2", externalUnitCount: 2 }, 12],
  [{ dosage: "3" }, 3],
  // a number of points counts as one point
  [{ acupoints: points("3"), dosage: "1" }, 1],
  [{ acupoints: points("双") }, 0],
  [{ acupoints: points("双"), dosage: "2", billingType: countedByHand, unitCount: 7 }, 7],
  [{ acupoints: points("双"), dosage: "2", billingType: countedByHand }, undefined],
])("%j: %s in all", (details, unitCount) => {
  const line = lineOf(details);
  calculationUnitCount(line);
  // `toBe` tells undefined from 0, which matters for the last row: an amount that nobody has typed
  // stays empty.
  expect(line.unitCount).toBe(unitCount);
});

test("a line says whether packages are opened for it", () => {
  const plaster = { type: GoodsType.material, pieceUnit: "贴", packageUnit: "盒", pieceNum: 6, dismounting: 1 };
  const line = lineOf({ productInfo: Object.assign(new GoodsInfo(), plaster), unit: "贴" });
  calculationUnitCount(line);
  expect(line.useDismounting).toBe(1);
  // 盒 is the package unit and 贴 the piece unit, so the flag turns from 1 to 0 once the line is
  // calculated again.
  line.unit = "盒";
  calculationUnitCount(line);
  expect(line.useDismounting).toBe(0);
});

test("points come with their side; those that can be many, with a number", () => {
  expect(pointOf({ id: "a", name: "合谷", type: 1 }).position).toBe("双");
  expect(pointOf({ id: "b", name: "百会", type: 0 }).position).toBe("单");
  expect(pointOf({ id: AcuPointsId.JIA_JI, name: "夹脊", type: 1 }).position).toBe("1");
});

test("points picked from the tree take the place of the others; those that stay keep their side", () => {
  const present = [
    { name: "合谷", position: "单", type: 1 },
    { name: "太冲", position: "双", type: 1 },
  ];
  const picked = [
    { name: "百会", type: 0 },
    { name: "合谷", type: 1 },
  ];
  // The picked order counts and 太冲 drops out. 合谷 keeps 单, although its type 1 would give a new
  // point 双.
  expect(mergePoints(present, picked)).toMatchObject([{ name: "百会", position: "单" }, present[0]]);
  expect(mergePoints(present, [])).toEqual([]);
});

test("new lines are numbered after those that were there", () => {
  const form = Object.assign(new PrescriptionExternalForm(), { sort: 2 });
  form.prescriptionFormItems = [lineOf({}), lineOf({}), lineOf({})];
  identify(form);
  expect(form.prescriptionFormItems.map(({ sort }) => sort)).toEqual([2000, 2001, 2002]);
  // The number 2000 becomes free but is not given out again: the new line gets 2003, one above the
  // highest, and so stays last.
  form.prescriptionFormItems = [...form.prescriptionFormItems.slice(1), lineOf({})];
  identify(form);
  expect(form.prescriptionFormItems.map(({ sort }) => sort)).toEqual([2001, 2002, 2003]);
  expect(new Set(form.prescriptionFormItems.map(({ keyId }) => keyId)).size).toBe(3);
});

test("a point is found by name, pinyin or initials, and comes once", () => {
  const hegu = { name: "合谷", namePy: "hegu", namePyFirst: "hg" };
  const tree = [
    { name: "大肠经", children: [hegu, { name: "曲池", namePy: "quchi", namePyFirst: "qc" }] },
    { name: "流派", children: [{ name: "合谷派", __isSecondary: true }, hegu] },
  ];
  // 合 also occurs in 合谷派, which is marked `__isSecondary` and must not be found. 合谷 hangs in two
  // branches but is expected once.
  for (const keyword of ["合", "HG", "egu"]) expect(findPoints(tree, keyword)).toEqual([hegu]);
});
