import type { ChargeFormGroups, ExecuteProductInfo, ExecuteRecordItem } from "../data/execute-records";

export interface ExecutedLine {
  id: string;
  name: string;
  /** how it was given, of a medicine */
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

/** All that was executed at one time. Medicines that run in together are one line. */
export function executedLines({ items = [], prescriptionChargeExecuteForms: forms = [] }: ExecuteRecordItem) {
  const groups = forms.flatMap(({ chargeFormGroups = [] }) => chargeFormGroups);
  return [
    ...items.map((item) => lineOf(item)),
    ...groups.map((group) => {
      const names = group.groupItems?.flatMap(({ name }) => name ?? []).join("、");
      return lineOf(group, names || group.executeItemName);
    }),
  ];
}

export const executorsText = ({ executors, executorName }: ExecuteRecordItem): string =>
  executors?.flatMap(({ name }) => name ?? []).join("、") || executorName || "";
