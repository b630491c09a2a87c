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
}
