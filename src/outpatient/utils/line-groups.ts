import { maxGroupId } from "@/charge/data/charge-codes";
import type { PrescriptionFormItem } from "../data/prescription/prescription-forms";

// Medicines that are taken together bear the number of their group.

/** `maxGroupId` means no group. */
export const groupOf = ({ groupId }: PrescriptionFormItem): number => groupId ?? maxGroupId;

const isGrouped = (item: PrescriptionFormItem): boolean => groupOf(item) !== maxGroupId;

/** The number for a new group. */
export function nextGroupId(items: readonly PrescriptionFormItem[]): number {
  return 1 + Math.max(0, ...items.filter(isGrouped).map(groupOf));
}

export function numberGroups(lines: readonly PrescriptionFormItem[], first: number): void {
  const groups = [...new Set(lines.map(groupOf))].sort((one, other) => one - other);
  for (const line of lines) line.groupId = first + groups.indexOf(groupOf(line));
}

/** Renumbers the groups of added medicines, so that they don't mix with existing groups. */
export function keepGroupsApart(
  added: readonly PrescriptionFormItem[],
  present: readonly PrescriptionFormItem[],
): void {
  for (const line of added) if (!isGrouped(line)) line.groupId = undefined;
  const first = nextGroupId(present);
  if (first > 1) numberGroups(added.filter(isGrouped), first);
}
