// The service imports this file too, so it must not import anything.

export const NO_THERAPIST_NAME = "不指定理疗师";

export enum TherapyStatus {
  /** only used as a filter */
  all = -1,
  /** the patient needn't sign in, or can't any more */
  reserved = 0,
  waitingSignIn = 10,
  signed = 20,
  canceled = 91,
}
