/** How a template's lines are added to a prescription that already has some. */
export enum MedicineTemplateAddType {
  cancel = 0,
  /** they come after the present lines */
  push = 1,
  /** they replace the present lines */
  reset = 2,
}
