import { maxGroupId } from "@/charge/data/charge-codes";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { listOnTopOf, onTopOf } from "@/common-base-module/merge";
import { MedicineAddPageUtils } from "../data/medicine/medicine-add-page-utils";
import { isSameWish, wishOf } from "../data/prescription/line-bargaining";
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
  const written = own.flatMap((line) => {
    const [there, former] = [present, before].map((lines) => lines.find((one) => keyOf(one) === keyOf(line)));
    if (!former) return line;
    return there ? mergeLine(there, line, former, countAnew) : [];
  });
  return listOnTopOf(present, written, before, keyOf, writtenLine);
}

function mergeLine(
  theirs: PrescriptionFormItem,
  mine: PrescriptionFormItem,
  former: PrescriptionFormItem,
  countAnew: (line: PrescriptionFormItem) => void,
): PrescriptionFormItem {
  const isChanged = [theirs, mine].every((one) => textOfLine(one) !== textOfLine(former));
  if (!isChanged || theirs.goodsInfo?.id !== mine.goodsInfo?.id) return mine;
  const line = onTopOf(theirs, mine, former);
  for (const { written, others = [] } of together) {
    const textOf = (one: PrescriptionFormItem) => JSON.stringify(written.map((member) => one[member]));
    const whose = textOf(mine) === textOf(former) ? theirs : mine;
    for (const member of [...written, ...others]) Object.assign(line, { [member]: whose[member] });
  }
  if (![theirs, mine].some((one) => courseOf(one) === courseOf(line))) countAnew(line);
  // a price was agreed on for the amount that stood there
  const agreed = isSameWish(wishOf(mine), wishOf(former)) ? theirs : mine;
  if (amountText(agreed) !== amountText(line)) clearLineExpected(line);
  return line;
}

/** What means nothing without each other, such as a number and its unit. `others` follow from what is `written`. */
const together: { written: (keyof PrescriptionFormItem)[]; others?: (keyof PrescriptionFormItem)[] }[] = [
  { written: ["unit", "unitCount", "eqUnitCount"], others: ["eqCoefficient", "useDismounting", "billingType"] },
  { written: ["dosage", "dosageUnit"] },
  { written: ["ivgtt", "ivgttUnit"] },
  {
    written: ["expectedUnitPrice", "expectedTotalPrice", "expectedTotalPriceRatio"],
    others: ["isUnitPriceChanged", "isTotalPriceChanged"],
  },
];

const amountText = ({ unit, unitCount, eqUnitCount }: PrescriptionFormItem) => [unit, unitCount, eqUnitCount].join();

/** All from which an amount is calculated. */
function courseOf(line: PrescriptionFormItem): string {
  const { usage, freq, days, dosage, dosageUnit, unit, acupoints, externalUnitCount } = line;
  return JSON.stringify([usage, freq, days, dosage, dosageUnit, unit, acupoints, externalUnitCount]);
}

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
