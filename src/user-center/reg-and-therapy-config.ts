import { isOn } from "@/data/settings/switches";

const hideable = ["Address", "IdCard", "Sn", "Source", "Profession"] as const;

/** A part of a patient's file that a clinic may have left out where the patient is registered. */
export type HiddenDetail = (typeof hideable)[number];

/** How the clinic registers patients and books therapies. All are switches: 1 on, 0 or absent off. */
export class RegAndTherapyConfig {
  /** The fee is charged, or a slip printed, with the registration itself. */
  regFeeChargeNow?: number;
  regPrint?: number;
  /** the same with a reservation */
  reservedFeeChargeNow?: number;
  reservedPrint?: number;
  /** the same when a patient with a reservation arrives */
  signInChargeNow?: number;
  signInPrint?: number;
  therapyPrint?: number;
  therapySignInPrint?: number;

  regsShowVisitSource?: number;

  /** what the registration form leaves out */
  regsHiddenAddress?: number;
  regsHiddenIdCard?: number;
  regsHiddenMedicalRecord?: number;
  regsHiddenSn?: number;
  regsHiddenSource?: number;
  regsHiddenProfession?: number;
  regsHiddenReCommend?: number;

  /** what the therapy appointment's form leaves out */
  therapyHiddenAddress?: number;
  therapyHiddenIdCard?: number;
  therapyHiddenSn?: number;
  therapyHiddenSource?: number;
  therapyHiddenProfession?: number;

  hiddenDetails(form: "regs" | "therapy"): HiddenDetail[] {
    return hideable.filter((detail) => isOn(this[`${form}Hidden${detail}`]));
  }
}
