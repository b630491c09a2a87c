// The service imports this file too, so it must import only codes.
import { ChargeSourceFormType } from "../../charge/data/charge-codes";

const names: Partial<Record<ChargeSourceFormType, string>> = {
  [ChargeSourceFormType.westernPrescription]: "成药处方",
  [ChargeSourceFormType.infusionPrescription]: "输液处方",
  [ChargeSourceFormType.chinesePrescription]: "中药处方",
  [ChargeSourceFormType.externalPrescription]: "外治处方",
};

/** The name of a type of prescription. Empty for forms with other goods. */
export const formTypeDisplayName = (type: ChargeSourceFormType | undefined): string =>
  (type !== undefined && names[type]) || "";
