// Shared with the service, so this file imports only codes.
import { ChargeSourceFormType } from "../../charge/data/charge-codes";

const names: Partial<Record<ChargeSourceFormType, string>> = {
  [ChargeSourceFormType.westernPrescription]: "成药处方",
  [ChargeSourceFormType.infusionPrescription]: "输液处方",
  [ChargeSourceFormType.chinesePrescription]: "中药处方",
  [ChargeSourceFormType.externalPrescription]: "外治处方",
};

/** Of a prescription. Empty for whatever else is sold. */
export const formTypeDisplayName = (type: ChargeSourceFormType | undefined): string =>
  (type !== undefined && names[type]) || "";
