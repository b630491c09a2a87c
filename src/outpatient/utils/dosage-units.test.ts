import { expect, test } from "vitest";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { WesternMedicineConfigProvider } from "@/data/medicine/usage-config";
import { PrescriptionFormItem } from "@/outpatient/data/prescription/prescription-forms";
import { computedDosageUnit, computedUsageUnitList } from "./dosage-units";

const { dosageUnitStringList, dosageFormUnit } = WesternMedicineConfigProvider.getConfig();

test.each([
  ["滴眼", { medicineDosageUnit: "ml" }, ["ml", "滴", "适量"]],
  ["外用", { medicineDosageUnit: "ml" }, ["ml", "适量"]],
  ["口服", { medicineDosageUnit: "g", pieceUnit: "片" }, ["g", "片"]],
  ["外用", {}, ["适量"]],
  ["口服", {}, dosageUnitStringList],
])("doses for %s of %j", (usage, productInfo, units) => {
  const item = JsonMapper.deserialize(PrescriptionFormItem, { usage, productInfo });
  expect(computedDosageUnit(item)).toEqual(units);
  // the goods' own units aren't changed
  expect(computedDosageUnit(item)).toEqual(units);
});

test("a medicine without units of its own runs in by any", () => {
  const item = JsonMapper.deserialize(PrescriptionFormItem, { usage: "外用", productInfo: {} });
  expect(computedUsageUnitList(item)).toEqual(dosageFormUnit.map(({ name }) => name));
});
