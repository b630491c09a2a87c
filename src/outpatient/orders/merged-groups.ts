import { maxGroupId } from "@/charge/data/charge-codes";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { MedicineAddPageUtils } from "../data/medicine/medicine-add-page-utils";
import type { PrescriptionFormItem } from "../data/prescription/prescription-forms";
import { clearLineExpected } from "../utils/expected-prices";
import { groupOf, nextGroupId } from "../utils/line-groups";
import { goodsOf, keyOf } from "./merged-lines";
import type { PrescriptionList } from "./sheet-orders";

// What is infused or taken together, on an order that was changed on two phones.

type Lines = readonly PrescriptionFormItem[];

const groupsIn = (lines: Lines): [number: number, members: Lines][] => {
  const numbers = [...new Set(lines.map(groupOf))].filter((number) => number !== maxGroupId);
  return numbers
    .sort((one, other) => one - other)
    .map((number) => [number, lines.filter((line) => groupOf(line) === number)]);
};

const renumbered = (lines: Lines, numbers: ReadonlyMap<number, number>): PrescriptionFormItem[] =>
  lines.map((line) => {
    const groupId = numbers.get(groupOf(line)) ?? maxGroupId;
    return groupId === groupOf(line) ? line : Object.assign(JsonMapper.copy(line), { groupId });
  });

/** Whether all these medicines are among the others. */
export const isPartOf = (some: Lines, all: Lines): boolean =>
  some.every((line) => all.some((one) => goodsOf(one) === goodsOf(line)));

/**
 * Each phone numbers the groups anew when one is added or removed. Gives each group the number that it had `before`, and a new
 * one that of the same new group among the `others`, or else a number that nobody uses.
 */
export function numberedAsBefore(lines: Lines, before: Lines, others: Lines = []): PrescriptionFormItem[] {
  const known = new Set(before.map(groupOf));
  const newThere = groupsIn(others).filter(([number]) => !known.has(number));
  const numbers = new Map<number, number>();
  let free = nextGroupId([...before, ...others]);
  for (const [number, members] of groupsIn(lines)) {
    const keys = new Set(members.map(keyOf));
    const former = groupsIn(before.filter((line) => keys.has(keyOf(line))));
    const twins = newThere.filter(([, theirs]) => isPartOf(members, theirs) || isPartOf(theirs, members));
    const choices = [...former.filter(([one]) => one === number), ...former, ...twins].map(([one]) => one);
    const taken = new Set(numbers.values());
    numbers.set(number, choices.find((one) => !taken.has(one)) ?? free++);
  }
  return renumbered(lines, numbers);
}

/** What the lines of one group share: those of an infusion, and medicines that are taken together. */
const sharedUsage: Partial<Record<PrescriptionList, readonly (keyof PrescriptionFormItem)[]>> = {
  prescriptionInfusionForms: ["usage", "freq", "days", "ivgtt", "ivgttUnit"],
  prescriptionWesternForms: ["usage", "freq"],
};

/**
 * The lines in the order of their groups. Who has put something into a group had it given like the others there, so it is given
 * as often as they are now.
 */
export function givenTogether(list: PrescriptionList, lines: Lines, before: Lines): PrescriptionFormItem[] {
  const shared = sharedUsage[list] ?? [];
  const numbers = new Map(groupsIn(lines).map(([number], place) => [number, place + 1]));
  const formerOf = (line: PrescriptionFormItem) => before.find((one) => keyOf(one) === keyOf(line));
  const isFollowed = (leader: PrescriptionFormItem, group: Lines) => {
    const former = formerOf(leader);
    return !!former && group.every((line) => shared.every((field) => [leader, former].some(has(field, line[field]))));
  };
  const sorted = lines.toSorted((one, other) => groupOf(one) - groupOf(other));
  const given = sorted.map((line) => {
    const isAlone = list !== "prescriptionInfusionForms" && groupOf(line) === maxGroupId;
    const group = isAlone ? [line] : sorted.filter((one) => groupOf(one) === groupOf(line));
    const leader = group.find((one) => isFollowed(one, group)) ?? group.find(formerOf) ?? line;
    if (shared.every((field) => has(field, leader[field])(line))) return line;
    const usage = Object.fromEntries(shared.map((field) => [field, leader[field]]));
    const item = Object.assign(JsonMapper.copy(line), usage);
    MedicineAddPageUtils.computeMedicineUnitCount(item);
    // its price was agreed on for less or more of it
    if (item.unitCount !== line.unitCount) clearLineExpected(item);
    return item;
  });
  return renumbered(given, numbers);
}

const has = (field: keyof PrescriptionFormItem, value: unknown) => (line: PrescriptionFormItem) =>
  (line[field] ?? undefined) === (value ?? undefined);
