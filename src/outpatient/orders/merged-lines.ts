import { maxGroupId } from "@/charge/data/charge-codes";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { isMixed, onTopOf, type Whole } from "@/common-base-module/merge";
import { MedicineAddPageUtils } from "../data/medicine/medicine-add-page-utils";
import { wishOf } from "../data/prescription/line-bargaining";
import type { PrescriptionFormItem } from "../data/prescription/prescription-forms";
import { clearLineExpected } from "../utils/expected-prices";
import { groupOf } from "../utils/line-groups";
import type { PrescriptionList } from "./sheet-orders";
import { writtenLine } from "./written-orders";

// The lines of one order that was changed on two phones.

export const keyOf = ({ id, keyId }: PrescriptionFormItem) => id ?? keyId;

export const goodsOf = ({ goodsInfo, displayName }: PrescriptionFormItem) => goodsInfo?.id ?? displayName;

export const textOfLine = (line: PrescriptionFormItem | undefined) => line && JSON.stringify(writtenLine(line));

/** Something that he has added to one order on two phones is the same line. */
function joinTwins(
  own: readonly PrescriptionFormItem[],
  present: readonly PrescriptionFormItem[],
  before: readonly PrescriptionFormItem[],
): void {
  const addedIn = (lines: readonly PrescriptionFormItem[], others: readonly PrescriptionFormItem[]) => {
    const known = new Set([...before, ...others].map(keyOf));
    return lines.filter((line) => !known.has(keyOf(line)));
  };
  const added = addedIn(present, own);
  for (const line of addedIn(own, present)) {
    const place = added.findIndex((one) => goodsOf(one) === goodsOf(line) && groupOf(one) === groupOf(line));
    for (const { id, keyId } of place < 0 ? [] : added.splice(place, 1)) Object.assign(line, { id, keyId });
  }
}

/**
 * Each detail of a line is as the one left it who has changed it, or as the doctor did if both have. What one has removed is
 * gone. `countAnew` calculates the amount of a line from its course.
 */
export function mergeLines(
  present: readonly PrescriptionFormItem[],
  own: readonly PrescriptionFormItem[],
  before: readonly PrescriptionFormItem[],
  countAnew = MedicineAddPageUtils.computeMedicineUnitCount,
): PrescriptionFormItem[] {
  joinTwins(own, present, before);
  return [...new Set([...present, ...own].map(keyOf))].flatMap((key) => {
    const [theirs, mine, former] = [present, own, before].map((lines) => lines.find((line) => keyOf(line) === key));
    if (!former) return mine ?? theirs ?? [];
    return theirs && mine ? mergeLine(theirs, mine, former, countAnew) : [];
  });
}

function mergeLine(
  theirs: PrescriptionFormItem,
  mine: PrescriptionFormItem,
  former: PrescriptionFormItem,
  countAnew: (line: PrescriptionFormItem) => void,
): PrescriptionFormItem {
  if (textOfLine(mine) === textOfLine(former)) return theirs;
  if (textOfLine(theirs) === textOfLine(former) || theirs.goodsInfo?.id !== mine.goodsInfo?.id) return mine;
  const line = onTopOf(theirs, mine, former, wholes);
  if (isMixed(line, [theirs, mine], courseOf)) countAnew(line);
  if (isMixed(line, [theirs, mine], bargainOf)) clearLineExpected(line);
  return line;
}

const wholes: Whole<PrescriptionFormItem>[] = [
  { written: ["unit", "unitCount", "eqUnitCount"], others: ["eqCoefficient", "useDismounting", "billingType"] },
  { written: ["dosage", "dosageUnit"] },
  { written: ["ivgtt", "ivgttUnit"] },
  { written: ["doctorId", "departmentId"], others: ["doctorName", "departmentName"] },
  {
    written: ["expectedUnitPrice", "expectedTotalPrice", "expectedTotalPriceRatio"],
    others: ["isUnitPriceChanged", "isTotalPriceChanged"],
  },
];

/** All from which an amount is calculated. */
const courseOf = (line: PrescriptionFormItem) => {
  const { usage, freq, days, dosage, dosageUnit, unit, acupoints, externalUnitCount } = line;
  return [usage, freq, days, dosage, dosageUnit, unit, acupoints, externalUnitCount];
};

/** A price, and the amount for which it was agreed on. */
const bargainOf = (line: PrescriptionFormItem) => [wishOf(line), line.unit, line.unitCount, line.eqUnitCount];

/** What the lines of one group share: those of an infusion, and medicines that are taken together. */
const sharedUsage: Partial<Record<PrescriptionList, readonly (keyof PrescriptionFormItem)[]>> = {
  prescriptionInfusionForms: ["usage", "freq", "days", "ivgtt", "ivgttUnit"],
  prescriptionWesternForms: ["usage", "freq"],
};

/** What one has put into a group is given as often as the other one has the group given now. */
export function givenTogether(
  list: PrescriptionList,
  lines: readonly PrescriptionFormItem[],
  before: readonly PrescriptionFormItem[],
): PrescriptionFormItem[] {
  const usageOf = (line: PrescriptionFormItem) => (sharedUsage[list] ?? []).map((field) => [field, line[field]]);
  const known = new Set(before.map(keyOf));
  const sorted = lines.toSorted((one, other) => groupOf(one) - groupOf(other));
  return sorted.map((line) => {
    const isAlone = list !== "prescriptionInfusionForms" && groupOf(line) === maxGroupId;
    const group = isAlone ? [line] : sorted.filter((one) => groupOf(one) === groupOf(line));
    const usage = usageOf(group.find((one) => known.has(keyOf(one))) ?? line);
    if (JSON.stringify(usage) === JSON.stringify(usageOf(line))) return line;
    const item = Object.assign(JsonMapper.copy(line), Object.fromEntries(usage));
    MedicineAddPageUtils.computeMedicineUnitCount(item);
    return item;
  });
}
