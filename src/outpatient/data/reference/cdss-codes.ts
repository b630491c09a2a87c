// Shared with the service, so this file imports nothing.

/** How grave a finding of the prescription review is. */
export enum VerifyLevel {
  pass = 0,
  tips = 1,
  caution = 2,
  forbid = 3,
}

export namespace VerifyLevel {
  export const nameMaps: Readonly<Record<number, string>> = { 0: "通过", 1: "提示", 2: "慎用", 3: "禁用" };
}

/** `name` of the findings about controlled medicines in a prescription of another type. */
export const controlledSubstancesRule = "CONTROLLED_SUBSTANCES";
