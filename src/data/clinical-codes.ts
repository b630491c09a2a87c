// Codes that client and service share. The service imports this file too, so it must not import anything.

/** `psychotropicNarcoticType` of a prescription form; a missing value counts as `NONE`. */
export enum PsychotropicNarcoticTypeEnum {
  NONE = 0,
  JING1 = 1,
  JING2 = 2,
  MAZUI = 3,
  DU = 4,
  PUTONG = 5,
  ERKE = 6,
  MANBING = 7,
  LAONIANBING = 8,
  JIZHEN = 9,
  CHANGQI = 10,
}

/**
 * Whether a medicine is handed out only on showing identity cards, both of the patient and of the person who collects
 * it. That is the rule for controlled medicines.
 */
export function needsAgentIdentity(type: PsychotropicNarcoticTypeEnum | undefined): boolean {
  return type !== undefined && type >= PsychotropicNarcoticTypeEnum.JING1 && type <= PsychotropicNarcoticTypeEnum.DU;
}

/** The areas that have their own rules on whether an employee sees a patient's past visits and mobile number. */
export enum HistoryPermissionModuleType {
  registration = "registration",
  execution = "execution",
  outpatient = "outpatient",
  cashier = "cashier",
  pharmacy = "pharmacy",
}
