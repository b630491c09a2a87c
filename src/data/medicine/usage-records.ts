/** A route of administration. */
export class Usage {
  /** see `WesternMedicine.usage` */
  type?: number;
  name?: string;
}

export class Freq {
  id?: string;
  /** what a prescription stores */
  en?: string;
  name?: string;
  /** takes in every `hMultiple` hours; 0: as the patient needs it */
  time?: number;
  /** 0: `time` takes in all, however many days */
  hMultiple?: number;
  type?: number;
  namePY?: string;
  namePYFirst?: string;
  isCustom?: boolean;
}

/** Whether a medicine is tried on the skin first. */
export class MedicineUsageAst {
  /** what a prescription stores */
  value?: number;
  name?: string;
}

/** An option of the lists for herbs, and of any other list that only needs a name. Without an id it was typed. */
export class ChineseUsageItemInfo {
  id?: number;
  name?: string;
  namePY?: string;
  namePYFirst?: string;
  value?: number;
  time?: number;
  isCustom?: boolean;
}

/** How a herbal prescription is taken. */
export class PrescriptionDefaultUsage {
  usage?: string;
  dailyDosage?: string;
  freq?: string;
  usageLevel?: string;
}
