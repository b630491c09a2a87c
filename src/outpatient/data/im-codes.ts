// Shared with the service, so this file imports nothing.

/** What a conversation with a patient is about. */
export enum IMSceneType {
  /** a paid consultation */
  onlineOutpatient = 1,
  /** questions to the clinic, before and after a visit */
  patientConsultation = 2,
}

/** A new chat message, on the push channel. */
export const IMMsgEvent = "IMMsgEvent";
