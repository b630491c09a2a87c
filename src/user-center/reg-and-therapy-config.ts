import { isOn } from "@/data/settings/switches";

const hideable = ["Address", "IdCard", "Sn", "Source", "Profession"] as const;

/** A part of the patient's data that a clinic can hide on the registration form. */
export type HiddenDetail = (typeof hideable)[number];

/** How the clinic registers patients and books therapies. All members are switches: 1 is on, 0 or absent is off. */
export class RegAndTherapyConfig {
  /** whether to charge the fee, or print a slip, directly when registering */
  regFeeChargeNow?: number;
  regPrint?: number;
  /** the same when making a reservation */
  reservedFeeChargeNow?: number;
  reservedPrint?: number;
  /** the same when a patient with a reservation arrives */
  signInChargeNow?: number;
  signInPrint?: number;
  therapyPrint?: number;
  therapySignInPrint?: number;

  regsShowVisitSource?: number;

  /** what the registration form hides */
  regsHiddenAddress?: number;
  regsHiddenIdCard?: number;
  regsHiddenMedicalRecord?: number;
  regsHiddenSn?: number;
  regsHiddenSource?: number;
  regsHiddenProfession?: number;
  regsHiddenReCommend?: number;

  /** what the form for therapy appointments hides */
  therapyHiddenAddress?: number;
  therapyHiddenIdCard?: number;
  therapyHiddenSn?: number;
  therapyHiddenSource?: number;
  therapyHiddenProfession?: number;

  hiddenDetails(form: "regs" | "therapy"): HiddenDetail[] {
    return hideable.filter((detail) => isOn(this[`${form}Hidden${detail}`]));
  }
}
