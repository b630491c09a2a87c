import type { Items, TableHeaderConfig } from "../data/report-table";

export interface HeaderCell {
  id: string;
  name?: string | undefined;
  width?: number | undefined;
}

export const columnOf = ({ displayName, name }: Items): string => displayName ?? name ?? "";

/** One column for each title that a cell has, in the order in which they first come. */
export function headerCellsOf(configs: readonly TableHeaderConfig[]): HeaderCell[] {
  const cells = configs.flatMap(({ children = [] }) => children).flatMap(({ children = [] }) => children);
  return [...new Set(cells.map(columnOf))].map((name) => ({
    id: name,
    name,
    width: cells.find((cell) => columnOf(cell) === name && cell.colStyle?.width)?.colStyle?.width,
  }));
}

/** The value with its unit; nothing where nothing was measured. */
export function cellText({ value, valueQuantity, options, unit, constraints }: Items): string {
  const scale = constraints?.scale;
  const quantity = scale === undefined ? valueQuantity?.toString() : valueQuantity?.toFixed(scale);
  const text = options?.find((option) => option.value === value)?.label ?? (value || quantity);
  return text ? text + (unit ?? constraints?.unit ?? "") : "";
}
