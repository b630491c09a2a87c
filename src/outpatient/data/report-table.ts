// The tables of a report, as the service describes them. The service imports this file too, so it must not import
// anything.

/** Sizes in design pixels. */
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

/** The limits for the entered value. */
export interface Constraints {
  min?: number;
  max?: number;
  message?: string;
  precision?: number;
  required?: boolean;
  /** number of decimals */
  scale?: number;
  size?: number;
  unit?: string;
  validateType?: string;
  componentConfig?: unknown;
}

/** A cell of the table. */
export interface Items {
  id?: string;
  /** title of the column */
  name?: string;
  /** shown instead of `name` */
  displayName?: string;
  type?: string;
  colStyle?: ColStyle;
  path?: string;
  componentType?: string;
  /** the options, if the value was chosen from a list */
  options?: { label: string; value: string }[];
  value?: string;
  valueQuantity?: number;
  unit?: string;
  constraints?: Constraints;
  inspectType?: number;
}

/** A row of the table. */
export interface Children {
  name?: string;
  type?: string;
  inspectType?: number;
  /** style of the cell with the name */
  colObject?: ColStyle;
  children?: Items[];
}

/** The person who did the measurement. */
export interface Checker {
  id?: string;
  name?: string;
  type?: string;
  date?: string;
  style?: ColStyle;
}

/** A group of rows with a title. */
export interface TableHeaderConfig {
  name?: string;
  type?: string;
  /** style of the title */
  colObject?: ColStyle;
  checker?: Checker;
  children?: Children[];
}
