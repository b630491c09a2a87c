/** How the lines of a template come into a prescription that has some already. */
export enum MedicineTemplateAddType {
  cancel = 0,
  /** after the present ones */
  push = 1,
  /** in place of them */
  reset = 2,
}
