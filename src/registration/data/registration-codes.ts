// Shared with the service, so this file imports nothing.

/** What the clinic has said to a patient's own request for an appointment. */
export enum PatientRegAuditStatus {
  ignore = 0,
  pending = 1,
  processed = 2,
  refuse = 3,
}

/** `revisitStatus` of registrations and consultation sheets. */
export enum RegistrationRevisitStatus {
  first = 1,
  again = 2,
}
