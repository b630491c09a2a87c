/** How a medicine is taken: `usageInfo` of a charge line, or of a whole herbal form. */
export class ChargeUsageInfo {
  usage?: string;
  freq?: string;
  dosage?: string;
  dosageUnit?: string;
  days?: number;
  /** the drip rate of an infusion */
  ivgtt?: number;
  ivgttUnit?: string;
  requirement?: string;
  /** pieces for one application of an external treatment */
  externalUnitCount?: number;
  /** how often the nurse station has to carry it out */
  executedTotalCount?: number;

  // herbal forms
  dailyDosage?: string;
  /** the amount for one intake, as a text */
  usageLevel?: string;
  usageDays?: string;
  /** in how many bags an outside pharmacy sends one dose, and all of them */
  processBagUnitCount?: number;
  totalProcessCount?: number;
  processRemark?: string;
  /** set on this device: the doses chosen for all lines at once */
  doseCount__?: number;
}
