import { IndeterminateCheckboxStatus } from "@/base-ui/buttons/kiv-checkbox";
import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import type { ChargeFormItem } from "@/charge/data/charge-form-item";
import type { ChargeInvoiceDetailData } from "@/charge/data/charge-records";
import { formTypeDisplayName } from "@/pharmacy/data/form-names";
import { defaultCount, isPrescribedMedicine, itemsOf, openParts, remainingCount } from "./execute-rules";

/** Whether an item belongs to an execution, and how often it is done in it. */
export interface ExecuteItemUsage {
  count?: number;
  checked?: boolean;
  /** for a package deal: the usage of its parts */
  composeUsage?: Map<ChargeFormItem, ExecuteItemUsage>;
}

export type ExecuteProductMap = Map<ChargeFormItem, ExecuteItemUsage>;

/** Something that is chosen and executed as one: an item, a part of a package deal, or all medicines of an infusion. */
export interface ChoiceRow {
  items: ChargeFormItem[];
  usages: ExecuteItemUsage[];
  /** the package deal to which it belongs */
  parent?: { item: ChargeFormItem; usage: ExecuteItemUsage };
}

export function choiceOf(items: readonly ChargeFormItem[], checked: boolean): ExecuteProductMap {
  const usageOf = (item: ChargeFormItem): ExecuteItemUsage => ({ count: defaultCount(item), checked });
  return new Map(
    items.map((item) => {
      if (!item.isPackage) return [item, usageOf(item)];
      const composeUsage = new Map(openParts(item).map((part) => [part, usageOf(part)]));
      return [item, { count: 1, checked, composeUsage }];
    }),
  );
}

/** A copy with the same items, but its own usages. */
export const copyChoice = (choice: ExecuteProductMap): ExecuteProductMap =>
  new Map(
    [...choice].map(([item, { composeUsage, ...usage }]) => [
      item,
      { ...usage, ...(composeUsage && { composeUsage: copyChoice(composeUsage) }) },
    ]),
  );

export const isSameInfusion = (one: ChargeFormItem, other: ChargeFormItem): boolean =>
  one === other || (!!one.groupId && one.groupId === other.groupId && one.chargeFormId === other.chargeFormId);

export function rowsOf(choice: ExecuteProductMap): ChoiceRow[] {
  const rows: ChoiceRow[] = [];
  for (const [item, usage] of choice) {
    if (item.isPackage) {
      for (const [part, partUsage] of usage.composeUsage ?? [])
        rows.push({ items: [part], usages: [partUsage], parent: { item, usage } });
      continue;
    }
    const infusion = rows.find((row) => !row.parent && isSameInfusion(row.items[0]!, item));
    if (infusion) {
      infusion.items.push(item);
      infusion.usages.push(usage);
    } else rows.push({ items: [item], usages: [usage] });
  }
  return rows;
}

/** Rows that can be chosen together. Single items have no title. */
export interface ChoiceSection {
  title?: string;
  rows: ChoiceRow[];
}

/** Groups the rows: single items first, then each package deal and each prescription. */
export function sectionsOf(rows: readonly ChoiceRow[]): ChoiceSection[] {
  const singles: ChoiceRow[] = [];
  const packages = new Map<ChargeFormItem, ChoiceRow[]>();
  const forms = new Map<string | undefined, ChoiceRow[]>();
  for (const row of rows) {
    const item = row.items[0]!;
    if (row.parent) packages.set(row.parent.item, [...(packages.get(row.parent.item) ?? []), row]);
    else if (isPrescribedMedicine(item)) forms.set(item.chargeFormId, [...(forms.get(item.chargeFormId) ?? []), row]);
    else singles.push(row);
  }
  const typeOf = ([row]: ChoiceRow[]) => row!.items[0]!.sourceFormType__;
  const prescriptions = [...forms.values()].map((rows, _, all) => {
    const alike = all.filter((other) => typeOf(other) === typeOf(rows));
    return { title: KIVUtils.numbered(formTypeDisplayName(typeOf(rows)), alike.indexOf(rows), alike.length), rows };
  });
  return [
    ...(singles.length > 0 ? [{ rows: singles }] : []),
    ...[...packages].map(([item, rows]) => ({ title: item.displayName, rows })),
    ...prescriptions,
  ];
}

export const isChecked = ({ usages }: ChoiceRow): boolean => usages.some(({ checked }) => checked);

export const mostOf = ({ items }: ChoiceRow): number => Math.min(...items.map(remainingCount));

export function changeRow({ usages, parent }: ChoiceRow, change: { count?: number; checked: boolean }): void {
  for (const usage of usages) Object.assign(usage, change);
  if (parent) parent.usage.checked = [...parent.usage.composeUsage!.values()].some(({ checked }) => checked);
}

export function statusOf(rows: readonly ChoiceRow[]): IndeterminateCheckboxStatus {
  if (!rows.some(isChecked)) return IndeterminateCheckboxStatus.none;
  return rows.every(isChecked) ? IndeterminateCheckboxStatus.all : IndeterminateCheckboxStatus.some;
}

/** Takes over what colleagues have carried out since the choice was offered, as `sheet` tells. */
export function followProgress(choice: ExecuteProductMap, sheet: ChargeInvoiceDetailData): void {
  const parts = itemsOf(sheet).flatMap((item) => [item, ...(item.composeChildren ?? [])]);
  const executed = new Map(parts.map(({ id, executedUnitCount }) => [id, executedUnitCount]));
  for (const row of rowsOf(choice)) {
    for (const item of row.items) item.executedUnitCount = executed.get(item.id) ?? item.executedUnitCount;
    const most = mostOf(row);
    if ((row.usages[0]!.count ?? 0) > most) changeRow(row, { count: most, checked: most > 0 && isChecked(row) });
  }
}

export const isValid = (rows: readonly ChoiceRow[]): boolean =>
  rows.filter(isChecked).every(({ usages }) => usages.every(({ count = 0 }) => count > 0));

/** Converts the chosen items for the service. */
export const chosenItems = (choice: ExecuteProductMap): { chargeFormItemId: string; count: number }[] =>
  rowsOf(choice)
    .filter(isChecked)
    .flatMap(({ items, usages }) =>
      items.map(({ id = "" }, index) => ({ chargeFormItemId: id, count: usages[index]!.count ?? 0 })),
    );
