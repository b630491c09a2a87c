/*
 * Checks which units are offered for doses and infusions, and in which order, with the medicine
 * usage config as it is.
 */
import { expect, test } from "vitest";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { PrescriptionFormItem } from "@/outpatient/data/prescription/prescription-forms";
import { computedDosageUnit, computedUsageUnitList } from "./dosage-units";

const all = "片 粒 丸 袋 支 瓶 贴 包 滴 喷 揿 g mg ug kg ml L IU 万IU U 万U mmol";

// For 滴眼, 滴 and 适量 follow the goods' own ml. 外用 adds just 适量, and 口服 adds nothing, so goods
// without units fall back to the full list.
test.each([
  ["滴眼", { medicineDosageUnit: "ml" }, ["ml", "滴", "适量"]],
  ["外用", { medicineDosageUnit: "ml" }, ["ml", "适量"]],
  ["口服", { medicineDosageUnit: "g", pieceUnit: "片" }, ["g", "片"]],
  ["外用", {}, ["适量"]],
  ["口服", {}, all.split(" ")],
])("doses for %s of %j", (usage, productInfo, units) => {
  const item = JsonMapper.deserialize(PrescriptionFormItem, { usage, productInfo });
  expect(computedDosageUnit(item)).toEqual(units);
  // the goods' own units aren't changed
  expect(computedDosageUnit(item)).toEqual(units);
});

// The usage 外用 adds no 适量 here, unlike for doses.
test("a medicine without units of its own runs in by any", () => {
  const item = JsonMapper.deserialize(PrescriptionFormItem, { usage: "外用", productInfo: {} });
  expect(computedUsageUnitList(item)).toEqual("ml g mg ug IU 万IU U 万U 支 瓶 袋".split(" "));
});
