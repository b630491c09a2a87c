// The tables of a report as the service describes them. Shared with the service, so this file imports nothing.

/** Measures are design units. */
export interface ColStyle {
  width?: number;
  minWidth?: number;
  height?: number;
  lineHeight?: number;
  textIndent?: number;
  fontSize?: number;
  fontWeight?: string;
  backgroundColor?: string;
}

/** What the examiner was allowed to enter. */
export interface Constraints {
  min?: number;
  max?: number;
  message?: string;
  precision?: number;
  required?: boolean;
  /** decimal places */
  scale?: number;
  size?: number;
  unit?: string;
  validateType?: string;
  componentConfig?: unknown;
}

/** One cell. */
export interface Items {
  id?: string;
  /** the title of its column */
  name?: string;
  /** in place of the name */
  displayName?: string;
  type?: string;
  colStyle?: ColStyle;
  path?: string;
  componentType?: string;
  /** for a value that was chosen */
  options?: { label: string; value: string }[];
  value?: string;
  valueQuantity?: number;
  unit?: string;
  constraints?: Constraints;
  inspectType?: number;
}

/** One row. */
export interface Children {
  name?: string;
  type?: string;
  inspectType?: number;
  /** of the cell that holds the name */
  colObject?: ColStyle;
  children?: Items[];
}

/** Who has measured. */
export interface Checker {
  id?: string;
  name?: string;
  type?: string;
  date?: string;
  style?: ColStyle;
}

/** Rows under one title. */
export interface TableHeaderConfig {
  name?: string;
  type?: string;
  /** of the title */
  colObject?: ColStyle;
  checker?: Checker;
  children?: Children[];
}
