/*
 * Checks the texts derived from prescription lines and forms, along with the rules for missing
 * parts, repeated medicines and groups. Most cases deserialize plain objects into real lines,
 * while whole forms are built directly. The expected texts also depend on the app's own tables of
 * frequencies and treatment types.
 */
import { expect, test, vi } from "vitest";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { GoodsSubType, GoodsType } from "@/data/goods/goods-types";
import {
  PrescriptionChineseForm,
  PrescriptionExternalForm,
  PrescriptionFormItem,
} from "@/outpatient/data/prescription/prescription-forms";
import { userCenter } from "@/user-center/user-center";
import {
  externalCaption,
  externalUsageText,
  groupsOf,
  herbAmountOf,
  isRepeated,
  medicineUsageText,
  missingParts,
  processingText,
} from "./line-texts";

const line = (json: object) => JsonMapper.deserialize(PrescriptionFormItem, json);

/**
 * A complete line that the cases below vary by overriding single members.
 */
const taken = { usage: "口服", freq: "tid", dosage: "0.5", dosageUnit: "g", days: 5, unitCount: 2, unit: "盒" };

// The charged line has no usage, dose or amount at all, yet misses nothing, because missingParts
// returns early for any charge status that isn't zero or absent.
test.each<[string, object, string[]]>([
  ["a whole line", taken, []],
  ["a dose without a measure", { ...taken, dosage: "", dosageUnit: "适量" }, []],
  ["a measure without a dose", { ...taken, dosage: "" }, ["用量"]],
  ["a new line", { displayName: "阿莫西林胶囊" }, ["用法", "频次", "用量", "数量"]],
  ["what was charged", { chargeStatus: 1 }, []],
])("%s misses what the doctor can still fill in", (_, json, missing) => {
  expect(missingParts(line(json))).toEqual(missing);
});

test("the text for a usage leaves out missing details", () => {
  expect(medicineUsageText(line({ ...taken, specialRequirement: "饭后服用" }))).toBe(
    "口服，每天3次，每次0.5g，5天，饭后服用",
  );
  // The frequency here is already readable text rather than a code such as tid, and must come out
  // unchanged.
  expect(medicineUsageText(line({ usage: "外用", freq: "每2天1次", dosageUnit: "适量" }))).toBe("外用，每2天1次，适量");
  const points = [{ name: "肾俞", position: "双" }, { name: "委中", position: "单" }, { position: "双" }];
  // For external treatments the dosage is the number of sessions, so "5" becomes 共5次 and not an
  // amount for each time.
  expect(externalUsageText(line({ acupoints: points, dosage: "5", freq: "qd" }))).toBe("3穴，共5次，每天1次");
  expect(externalUsageText(line({ dosage: "3" }))).toBe("共3次");
});

test("stored lines are the same by id, new ones by name", () => {
  const names = (...lines: object[]) => {
    const list = lines.map(line);
    return list.map((item) => isRepeated(item, list));
  };
  const displayName = "布洛芬缓释胶囊";
  // The first two lines match by name because one of them has no id. With two ids, as in the next
  // check, the equal names no longer matter.
  expect(names({ id: "1", displayName }, { displayName }, { displayName: "氯雷他定片" })).toEqual([true, true, false]);
  expect(names({ id: "1", displayName }, { id: "2", displayName })).toEqual([false, false]);
  expect(names({ groupId: 1, displayName }, { groupId: 2, displayName })).toEqual([false, false]);
});

test("lines of one group stand together, others alone", () => {
  const lines = [{ groupId: 1, unit: "a" }, { unit: "b" }, { groupId: 1, unit: "c" }, { unit: "d" }].map(line);
  // The third line joins the first although another stands between them, and the group keeps the
  // place of its first member: "ac" comes before "b".
  expect(groupsOf(lines).map((group) => group.map(({ unit }) => unit).join(""))).toEqual(["ac", "b", "d"]);
});

test("granules that were prescribed as herbs show the amount of the herbs", () => {
  const equivalence = vi.spyOn(userCenter, "enableEqCoefficient", "get").mockReturnValue(true);
  const granule = { type: GoodsType.medicine, subType: GoodsSubType.medicineChinese, cMSpec: "中药颗粒" };
  const counts = { unit: "g", unitCount: 2, eqUnitCount: 10, eqCoefficient: 5 };
  const weighed = line({ ...counts, productInfo: { ...granule, pieceUnit: "克" } });
  const packed = line({ ...counts, productInfo: { ...granule, pieceUnit: "袋" } });
  const asHerbs = Object.assign(new PrescriptionChineseForm(), { eqConversionRule: 0 });
  const asGranules = Object.assign(new PrescriptionChineseForm(), { eqConversionRule: 1 });
  // A function, so that the same lines can be read again after the mocked setting changes.
  const amounts = () => [
    herbAmountOf(asHerbs, weighed),
    herbAmountOf(asHerbs, packed),
    herbAmountOf(asGranules, weighed),
  ];
  // Only the granule measured in 克, on the form with rule 0, shows its eqUnitCount of 10. The
  // others show their unitCount of 2.
  expect(amounts()).toEqual(["10g", "2g", "2g"]);
  equivalence.mockReturnValue(false);
  expect(amounts()).toEqual(["2g", "2g", "2g"]);
});

test("a prescription says how it is processed and of which kind it is", () => {
  const form = Object.assign(new PrescriptionChineseForm(), { processName: "机器煎药", processBagUnitCount: 2 });
  // A process name alone gives no text. Only with the usageType set below does the form count as
  // processed.
  expect(processingText(form)).toBe("");
  expect(processingText(Object.assign(form, { usageType: 1, totalProcessCount: 14 }))).toBe("机器煎药，1剂2袋，共14袋");
  // The subtype is looked up among the children of its type, so 2 has a meaning only together with
  // usageType 1.
  const external = Object.assign(new PrescriptionExternalForm(), { usageType: 1, usageSubType: 2 });
  expect(externalCaption(external)).toBe("针刺，电针");
});
