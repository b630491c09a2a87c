/*
 * Checks how lists of tooth numbers are divided into quadrants and how wide a column they need,
 * with repeated and invalid numbers among them.
 */
import { expect, test } from "vitest";
import { ToothNosDetailInfo, toothPlaces } from "./tooth-numbers";

const upper = toothPlaces.filter((place) => place < 30);
const deciduous = toothPlaces.filter((place) => place % 10 <= 5).map((place) => place + 40);

test("a list of teeth is divided into the quadrants as the dentist sees them", () => {
  const teeth = new ToothNosDetailInfo();
  // The repeated 11 counts once; 19, 90 and 56 are dropped, since deciduous positions end at 5.
  teeth.originArr = [11, 11, 21, 48, 31, 19, 90, 56];
  expect(teeth).toMatchObject({ topLeft: [1], topRight: [1], bottomLeft: [8], bottomRight: [1], topLength: 2 });
  teeth.originArr = [13, 11, 83];
  expect(teeth).toMatchObject({ topLeft: [3, 1], topRight: [], bottomLeft: [3], bottomRight: [] });
});

// Three permanent teeth need 3 * 8 + 4 = 28, three deciduous ones 3 * 10 + 5 = 35. Fewer than two
// count as two, and a complete half gives 42.
test.each([
  ["no teeth", undefined, 20],
  ["numbers that no tooth has", [19, 90], 20],
  ["three in a quadrant", [11, 12, 13, 21], 28],
  ["three deciduous ones", [51, 52, 53], 35],
  ["a deciduous quadrant", deciduous.slice(0, 5), 55],
  ["the upper half", upper, 42],
  ["the whole mouth", toothPlaces, 42],
  ["all deciduous teeth", deciduous, 42],
])("a quadrant's column has room for %s", (_, toothNos, width) => {
  expect(new ToothNosDetailInfo(toothNos).maxQuadrantWidth).toBe(width);
});
