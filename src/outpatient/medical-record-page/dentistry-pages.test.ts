/*
 * Checks how picked phrases join dentistry texts: findings from two columns, treatment steps kept
 * as sentences, and plans divided by commas. Nothing is drawn; pages are constructed with plain
 * props, fed through `handleSelectChip`, and read from `inputValue` or from the value handed to
 * `pop`.
 */
import { expect, test, vi } from "vitest";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { DentistryMedicalRecordItem } from "@/data/medical-record/record-parts";
import { addFinding } from "./dentistry-record-options";
import { DentistryDisposalInputPage } from "./outpatient-disposal-input-page";
import { DentistryTreatmentPlansInputPage } from "./outpatient-treatment-plans-input-page";

const places = ["近中", "咬合面"];
const degrees = ["浅龋", "深龋"];

// 咬合面 is a place and the last finding, so 深龋 completes it to 咬合面深龋. 残根 is no place, so in the last
// case 深龋 stands alone.
test.each([
  [[], "咬合面", ["咬合面"]],
  [["残根", "咬合面"], "深龋", ["残根", "咬合面深龋"]],
  [["咬合面深龋", "咬合面"], "深龋", ["咬合面深龋"]],
  [["近中"], "咬合面", ["近中", "咬合面"]],
  [["残根"], "深龋", ["残根", "深龋"]],
])("to the findings %j comes %s", (findings, picked, result) => {
  expect(addFinding(findings, { columns: [places, degrees] }, picked)).toEqual(result);
});

test("steps of a treatment are sentences, each said once, and the row keeps its teeth", () => {
  const value = Object.assign(new DentistryMedicalRecordItem(), { toothNos: [46], value: "备洞。。垫底。" });
  const page = new DentistryDisposalInputPage({ value });
  for (const info of ["充填", "备洞", "充填"]) page.handleSelectChip({ type: "充填", info });
  // The page answers through the navigator, which isn't mounted here, so `pop` is replaced and its
  // argument holds the result.
  const pop = vi.spyOn(KIVNavigator, "pop").mockReturnValue(undefined as never);
  page.saveInputValue();
  expect(pop).toHaveBeenCalledWith(expect.objectContaining({ toothNos: [46], value: "备洞。垫底。充填" }));
  expect(value.value).toBe("备洞。。垫底。");
});

test.each([
  ["洁治,充填", "拔除患牙", "洁治，充填，拔除患牙"],
  ["洁治,,充填", "洁治", "洁治，充填"],
  ["先洁治。", "拔除患牙", "先洁治。拔除患牙"],
])("to the plan %j comes %s", (value, info, text) => {
  const page = new DentistryTreatmentPlansInputPage({ value: { value } });
  page.handleSelectChip({ type: "牙周", info });
  expect(page.inputValue).toBe(text);
});
