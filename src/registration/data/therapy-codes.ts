// Shared with the service, so this file imports nothing.

export const NO_THERAPIST_NAME = "不指定理疗师";

export enum TherapyStatus {
  /** for filters only */
  all = -1,
  /** nobody has to sign in, or it is too late to */
  reserved = 0,
  waitingSignIn = 10,
  signed = 20,
  canceled = 91,
}
