import { isMixed, onTopOf, type Whole } from "@/common-base-module/merge";
import { MedicineAddPageUtils } from "../data/medicine/medicine-add-page-utils";
import { wishOf } from "../data/prescription/line-bargaining";
import type { PrescriptionFormItem } from "../data/prescription/prescription-forms";
import { calculationUnitCount } from "../external-treatment/external-lines";
import { clearLineExpected } from "../utils/expected-prices";
import { groupOf } from "../utils/line-groups";
import type { formLists } from "../utils/sheet-forms";
import { writtenLine } from "./written-orders";

// The lines of one order that was changed on two phones.

type List = (typeof formLists)[number];

export const keyOf = ({ id, keyId }: PrescriptionFormItem) => id ?? keyId;

export const goodsOf = ({ goodsInfo, displayName }: PrescriptionFormItem) => goodsInfo?.id ?? displayName;

export const textOfLine = (line: PrescriptionFormItem | undefined) => line && JSON.stringify(writtenLine(line));

/** Something that he has added to one order on two phones is the same line. Several infusions may contain it. */
function joinTwins(
  list: List,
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
    const isInfused = list === "prescriptionInfusionForms";
    const place = added.findIndex(
      (one) => goodsOf(one) === goodsOf(line) && (!isInfused || groupOf(one) === groupOf(line)),
    );
    for (const { id, keyId } of place < 0 ? [] : added.splice(place, 1)) Object.assign(line, { id, keyId });
  }
}

/**
 * Each detail of a line is as the one left it who has changed it, or as the doctor did if both have. What one has removed is
 * gone.
 */
export function mergeLines(
  list: List,
  present: readonly PrescriptionFormItem[],
  own: readonly PrescriptionFormItem[],
  before: readonly PrescriptionFormItem[],
): PrescriptionFormItem[] {
  joinTwins(list, own, present, before);
  return [...new Set([...present, ...own].map(keyOf))].flatMap((key) => {
    const [theirs, mine, former] = [present, own, before].map((lines) => lines.find((line) => keyOf(line) === key));
    if (!former) return mine ?? theirs ?? [];
    return theirs && mine ? mergeLine(list, theirs, mine, former) : [];
  });
}

function mergeLine(
  list: List,
  theirs: PrescriptionFormItem,
  mine: PrescriptionFormItem,
  former: PrescriptionFormItem,
): PrescriptionFormItem {
  if (textOfLine(mine) === textOfLine(former)) return theirs;
  if (textOfLine(theirs) === textOfLine(former) || theirs.goodsInfo?.id !== mine.goodsInfo?.id) return mine;
  const line = onTopOf(theirs, mine, former, wholes);
  const countAnew =
    list === "prescriptionExternalForms" ? calculationUnitCount : MedicineAddPageUtils.computeMedicineUnitCount;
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
