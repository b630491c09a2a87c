/*
 * Checks the option tables for medicine usages and the providers that turn them into records. The
 * first two tests read the raw tables, the next two go through the providers, and the last covers
 * external treatments. The western and herbal providers each keep one static configuration, so the
 * tests share it and must not change it.
 */
import { expect, it } from "vitest";
import { ChineseMedicineSpecType } from "@/data/goods/goods-types";
import { MedicineScopeId, UsageScopeId } from "@/data/medicine/air-pharmacy-codes";
import { ExternalPRUsageTypeEnum, UsageTypeOptions } from "./external-treatment";
import { ChineseMedicineConfigProvider, ChineseMedicineUsageInfo, WesternMedicineConfigProvider } from "./usage-config";
import { Freq } from "./usage-records";
import { ChineseMedicine, InfusionMedicine, WesternMedicine } from "./usage-tables";

/** The names in each list of the table. */
function namesOf(table: object): string[][] {
  // Lists of numbers such as `ivgtt` and lists of defaults have no `name` and drop out. An empty
  // list would throw at `entries[0].name`.
  return Object.values(table)
    .filter((entries) => Array.isArray(entries) && entries[0].name !== undefined)
    .map((entries) => entries.map(({ name }: { name: string }) => name));
}

it("has no duplicate and no empty names", () => {
  // Prescriptions store `en`, which `namesOf` doesn't read.
  const frequencyCodes = WesternMedicine.freq.map(({ en }) => en);
  const lists = [
    ...namesOf(WesternMedicine),
    ...namesOf(ChineseMedicine),
    ...namesOf(InfusionMedicine),
    frequencyCodes,
  ];
  // Without this, a filter that matched nothing would let the loop pass unnoticed.
  expect(lists.length).toBeGreaterThan(15);
  for (const names of lists) {
    expect(names).toEqual([...new Set(names)]);
    // A doubled space in a table's text yields one empty name, which the duplicate check misses.
    expect(names).not.toContain("");
  }
});

it("includes every infusion route in the usages, so that editors don't take one for typed text", () => {
  expect(InfusionMedicine.usage).toHaveLength(19);
  const usages = WesternMedicine.usage.map(({ name }) => name);
  // One direction only: usages such as "口服" are no infusion routes.
  expect(usages).toEqual(expect.arrayContaining(InfusionMedicine.usage.map(({ name }) => name)));
  const { usage, freq } = WesternMedicine.prescriptionInfusionDefaultValues;
  expect(usages).toContain(usage);
  expect(WesternMedicine.freq.some(({ en }) => en === freq)).toBe(true);
});

it("provides the western configuration as records that are made only once", () => {
  const config = WesternMedicineConfigProvider.getConfig();
  expect(WesternMedicineConfigProvider.getConfig()).toBe(config);
  expect(config.freq[0]).toBeInstanceOf(Freq);
  expect(config.unitStringList.slice(0, 2)).toEqual(["盒", "瓶"]);
  expect(config.dosageUnitStringList.slice(0, 2)).toEqual(["片", "粒"]);
});

it("presets the usage of herbs in texts from which the number of days can be computed", () => {
  const provider = ChineseMedicineConfigProvider;
  expect(provider.getChinesePRWithUsage("遵医嘱")).toBeUndefined();
  expect(provider.getChinesePRWithSpecification(ChineseMedicineSpecType.chineseGranule).usage).toBe("冲服");

  // The preset is a copy, so changing it to "1日4次" must leave the shared default at "1日3次".
  const preset = provider.getChinesePRWithUsage("煎服")!;
  preset.freq = "1日4次";
  expect(provider.getChinesePRWithUsage("煎服")?.freq).toBe("1日3次");

  for (const id of [UsageScopeId.zhiWan, UsageScopeId.daFen, MedicineScopeId.pingZhuang, MedicineScopeId.daiZhuang]) {
    const usage = ChineseMedicineUsageInfo.GetChineseUsageParam(id);
    // "每次9g" matches, while "每次150ml" and "适量" give no weight to divide by.
    expect(usage?.usageLevel).toMatch(/^每次\d+g$/);
    expect(usage?.freq).toMatch(/^1日\d+次$/);
  }
  // Decoction has no entry in `takenByWeight`, so no default is found.
  expect(ChineseMedicineUsageInfo.GetChineseUsageParam(MedicineScopeId.daiJian)).toBeUndefined();
  expect(ChineseMedicineUsageInfo.GetChineseUsageParam()).toBeUndefined();
});

it("lists external treatments by their codes", () => {
  // A stored `usageType` is used as an index, so reordering the options would relabel existing
  // prescriptions.
  expect(UsageTypeOptions.map(({ value }) => value)).toEqual(UsageTypeOptions.map((_, index) => index));
  expect(UsageTypeOptions[ExternalPRUsageTypeEnum.guaSha]).toMatchObject({ label: "刮痧", children: [] });
  const subTypes = UsageTypeOptions.flatMap(({ children }) => children);
  // 0 is reserved for "no sub-type".
  expect(subTypes.some(({ value }) => value === 0)).toBe(false);
});
