import { JsonMapper } from "@/common-base-module/json-mapper";
import { listOnTopOf, onTopOf } from "@/common-base-module/merge";
import { MedicineAddPageUtils } from "../data/medicine/medicine-add-page-utils";
import { InfusionPrescriptionUsage, type PrescriptionFormItem } from "../data/prescription/prescription-forms";
import { groupOf } from "../utils/line-groups";
import { writtenLine } from "./written-orders";

// The lines of one order that was changed on two phones.

export const keyOf = ({ id, keyId }: PrescriptionFormItem) => id ?? keyId;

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
  const goodsOf = ({ goodsInfo, displayName }: PrescriptionFormItem) => goodsInfo?.id ?? displayName;
  const added = addedIn(present, own);
  for (const line of addedIn(own, present)) {
    const place = added.findIndex((one) => goodsOf(one) === goodsOf(line) && groupOf(one) === groupOf(line));
    for (const { id, keyId } of place < 0 ? [] : added.splice(place, 1)) Object.assign(line, { id, keyId });
  }
}

/** Each line is as the one left it who has changed it, or as the doctor did if both have. */
export function mergeLines(
  present: readonly PrescriptionFormItem[],
  own: readonly PrescriptionFormItem[],
  before: readonly PrescriptionFormItem[],
  isInfusion = false,
): PrescriptionFormItem[] {
  joinTwins(own, present, before);
  const written = own.map((line) => {
    const [there, former] = [present, before].map((lines) => lines.find((one) => keyOf(one) === keyOf(line)));
    const plain = former && isInfusion ? besideUsage(line, former) : line;
    return there && former ? withRemarks(plain, there, former) : plain;
  });
  return listOnTopOf(present, written, before, keyOf, writtenLine);
}

/** What a doctor has written of a line itself, and not of how all that is infused together is given. */
function besideUsage(line: PrescriptionFormItem, former: PrescriptionFormItem): PrescriptionFormItem {
  const usageOf = InfusionPrescriptionUsage.fromPrescriptionFormItem;
  if (JSON.stringify(usageOf(line)) === JSON.stringify(usageOf(former))) return line;
  const item = Object.assign(JsonMapper.copy(line), { unitCount: former.unitCount });
  usageOf(former).fillPrescriptionInfusionFormItem(item);
  return item;
}

/** Whoever has only changed a remark doesn't undo what the other one has changed of the same line. */
function withRemarks(
  line: PrescriptionFormItem,
  there: PrescriptionFormItem,
  former: PrescriptionFormItem,
): PrescriptionFormItem {
  const isChanged = [line, there].every((one) => textOfLine(one) !== textOfLine(former));
  const besideRemark = (one: PrescriptionFormItem) =>
    textOfLine(Object.assign(JsonMapper.copy(one), { specialRequirement: undefined, remark: undefined }));
  const isRemark = [line, there].some((one) => besideRemark(one) === besideRemark(former));
  return isChanged && isRemark ? onTopOf(there, line, former) : line;
}

/** Who has changed how often something is infused, or how fast, has changed it for what the other one has added, too. */
export function infusedTogether(
  lines: readonly PrescriptionFormItem[],
  ...[theirs, mine, former]: PrescriptionFormItem[][]
): PrescriptionFormItem[] {
  return lines.map((line) => {
    const usageIn = (list: PrescriptionFormItem[] = []) =>
      InfusionPrescriptionUsage.fromPrescriptionFormItem(list.find((one) => groupOf(one) === groupOf(line)) ?? line);
    const usage = onTopOf(usageIn(theirs), usageIn(mine), usageIn(former));
    if (JSON.stringify(usage) === JSON.stringify(usageIn([line]))) return line;
    const item = JsonMapper.copy(line);
    usage.fillPrescriptionInfusionFormItem(item);
    MedicineAddPageUtils.computeMedicineUnitCount(item);
    return item;
  });
}
