// The service imports this file too, so it must not import anything.

/** How serious a problem found by the prescription review is. */
export enum VerifyLevel {
  pass = 0,
  tips = 1,
  caution = 2,
  forbid = 3,
}

export namespace VerifyLevel {
  export const nameMaps: Readonly<Record<number, string>> = { 0: "通过", 1: "提示", 2: "慎用", 3: "禁用" };
}

/** `name` of problems with controlled medicines in a prescription of the wrong type. */
export const controlledSubstancesRule = "CONTROLLED_SUBSTANCES";
