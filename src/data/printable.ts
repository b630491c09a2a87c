/** Which documents are printed. */
export class Printable {
  /**
   * Flags are optional; one left unset is undefined and counts as false.
   */
  chargeSheet?: boolean;
  dispensingSheet?: boolean;
  prescription?: boolean;
  executeInfusionSheet?: boolean;
  executeTreatmentSheet?: boolean;
  medicineTag?: boolean;
}
