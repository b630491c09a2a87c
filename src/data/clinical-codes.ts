// Codes that client and service share. This file imports nothing, so that the service can read it too.

/** `psychotropicNarcoticType` of a prescription form; without one it counts as `NONE`. */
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

/** Controlled medicines are handed out only against the identity cards of the patient and of whoever fetches them. */
export function needsAgentIdentity(type: PsychotropicNarcoticTypeEnum | undefined): boolean {
  return type !== undefined && type >= PsychotropicNarcoticTypeEnum.JING1 && type <= PsychotropicNarcoticTypeEnum.DU;
}

/** The area whose rules decide whether an employee sees a patient's past visits and mobile number. */
export enum HistoryPermissionModuleType {
  registration = "registration",
  execution = "execution",
  outpatient = "outpatient",
  cashier = "cashier",
  pharmacy = "pharmacy",
}
