/** How a medicine is taken: `usageInfo` of a charge line or of a whole herbal form. */
export class ChargeUsageInfo {
  usage?: string;
  freq?: string;
  dosage?: string;
  dosageUnit?: string;
  days?: number;
  /** the speed of an infusion */
  ivgtt?: number;
  ivgttUnit?: string;
  requirement?: string;
  /** the quantity for one external treatment */
  externalUnitCount?: number;
  /** how many times nurses have to carry it out */
  executedTotalCount?: number;

  // for herbal forms
  dailyDosage?: string;
  /** the amount for one intake, as a text */
  usageLevel?: string;
  usageDays?: string;
  /** the bags for one dose, and for all doses */
  processBagUnitCount?: number;
  totalProcessCount?: number;
  processRemark?: string;
  /** the number of doses chosen for all lines together; only used on this device */
  doseCount__?: number;
}
