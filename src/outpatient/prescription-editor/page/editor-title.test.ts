/*
 * Checks `titleOf` with a table of the prescription's kind, its pharmacy's type and name, and the
 * expected title. The given title stays for the normal pharmacy and for an empty name.
 */
import { expect, test } from "vitest";
import { PharmacyType } from "@/data/goods/goods-types";
import { PrescriptionWesternForm } from "@/outpatient/data/prescription/prescription-forms";
import { MedicineAddType } from "../../data/outpatient-constants";
import { State } from "../bloc/editor-state";
import { titleOf } from "./editor-title";

const { western, infusion, chinese } = MedicineAddType;
const { normal, air, coClinic } = PharmacyType;

test.each([
  [western, normal, "药房", "处方"],
  [western, coClinic, "百草堂", "成药-百草堂"],
  [infusion, coClinic, "百草堂", "输注-百草堂"],
  [chinese, air, "云岭中药", "云岭中药"],
  [chinese, air, "", "处方"],
])("title of kind %i at pharmacy %i %s", (type, pharmacyType, pharmacyName, title) => {
  const state = new State(type);
  // The kind comes from the `State`, so a western form serves for the herbal rows too.
  state.formDetail = Object.assign(new PrescriptionWesternForm(), { pharmacyType, pharmacyName });
  expect(titleOf("处方", state)).toBe(title);
});
