import type { ChargeFormItem } from "@/charge/data/charge-form-item";
import type { ChargeFormGroups, ExecuteProductInfo, ExecuteRecordItem } from "../data/execute-records";
import { ExecuteRecordItemStatus } from "../data/nurse-codes";
import type { ChargeBatchExecuteParams } from "../data/patient-order-data-agent";

export interface ExecutedLine {
  id: string;
  name: string;
  /** how a medicine was given, or which teeth were treated */
  usage?: string | undefined;
  count: string;
}

const lineOf = (
  item: ExecuteProductInfo & Pick<ChargeFormGroups, "usage">,
  name = item.executeItemName,
): ExecutedLine => ({
  id: item.id ?? item.chargeFormItemId ?? "",
  name: name ?? "",
  usage: item.usage,
  count: `${item.count ?? 0}${item.unit || "次"}`,
});

const groupsOf = ({ prescriptionChargeExecuteForms: forms = [] }: ExecuteRecordItem): ChargeFormGroups[] =>
  forms.flatMap(({ chargeFormGroups = [] }) => chargeFormGroups);

/** The lines of one execution. The medicines of an infusion are one line. Only the lines of the sheet know the teeth. */
export function executedLines(record: ExecuteRecordItem, ordered: readonly ChargeFormItem[] = []): ExecutedLine[] {
  const { items = [] } = record;
  const groups = groupsOf(record);
  return [
    ...items.map((item) => ({
      ...lineOf(item),
      usage: ordered.find(({ id }) => id === item.chargeFormItemId)?.teethText,
    })),
    ...groups.map((group) => {
      const names = group.groupItems?.flatMap(({ name }) => name ?? []).join("、");
      return lineOf(group, names || group.executeItemName);
    }),
  ];
}

export const executorsText = ({ executors, executorName }: ExecuteRecordItem): string =>
  executors?.flatMap(({ name }) => name ?? []).join("、") || executorName || "";

/** Whether the record tells of one of these items, and wasn't taken back. */
export const recordsSome = (record: ExecuteRecordItem, ids: readonly string[]): boolean =>
  record.status !== ExecuteRecordItemStatus.canceled &&
  [...(record.items ?? []), ...groupsOf(record)].some(({ chargeFormItemId: id }) => !!id && ids.includes(id));

export type ExecutionDeed = Pick<ChargeBatchExecuteParams, "items" | "executorIds">;

/** Whether the record is about these items, counts and people. For an infusion, one of its medicines is enough. */
export function recordsDeed(record: ExecuteRecordItem, { items, executorIds }: ExecutionDeed): boolean {
  const isMeant = ({ chargeFormItemId: id, count }: ExecuteProductInfo) =>
    !id || items.some((item) => item.chargeFormItemId === id && item.count === count);
  return (
    record.status !== ExecuteRecordItemStatus.canceled &&
    [...(record.items ?? []), ...groupsOf(record)].every(isMeant) &&
    (record.executors ?? []).every(({ id }) => !id || executorIds.includes(id))
  );
}
