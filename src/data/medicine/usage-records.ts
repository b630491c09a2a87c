/** A route of administration. */
export class Usage {
  /** the groups are explained at `WesternMedicine.usage` */
  type?: number;
  name?: string;
}

export class Freq {
  id?: string;
  /** the text that a prescription stores */
  en?: string;
  name?: string;
  /** how many times in `hMultiple` hours; 0 means when needed */
  time?: number;
  /** 0: `time` is the total number of times */
  hMultiple?: number;
  type?: number;
  namePY?: string;
  namePYFirst?: string;
  isCustom?: boolean;
}

/** Whether a skin test is done before the medicine is given. */
export class MedicineUsageAst {
  /** the value that a prescription stores */
  value?: number;
  name?: string;
}

/**
 * An option in the lists for herbs, and in other lists that only need a name. It has no id if the user has typed it.
 */
export class ChineseUsageItemInfo {
  id?: number;
  name?: string;
  namePY?: string;
  namePYFirst?: string;
  value?: number;
  time?: number;
  isCustom?: boolean;
}

/** The usage of a herbal prescription. */
export class PrescriptionDefaultUsage {
  usage?: string;
  dailyDosage?: string;
  freq?: string;
  usageLevel?: string;
}
