/** `action` of an entry in a patient's history: what has happened. */
export enum PatientTraceAction {
  outpatient = 1,
  revisit = 2,
  charge = 3,
  registration = 4,
  hospital = 5,
}
