/** The documents that a print action produces. */
export class Printable {
  chargeSheet?: boolean;
  dispensingSheet?: boolean;
  prescription?: boolean;
  executeInfusionSheet?: boolean;
  executeTreatmentSheet?: boolean;
  medicineTag?: boolean;
}
