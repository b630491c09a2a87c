/*
 * Provides the initial settings of the consultation sheet as plain data, in the shape that
 * `OutpatientConfig` reads. There is one set of fields for each type of clinic, and dental clinics
 * have a second one for revisits. Fields are listed by name, and those left out stay hidden.
 */
import { type OutpatientConfig, TreatmentUsageMethod } from "./field-config";

type Fields = NonNullable<OutpatientConfig["currentMedicalRecordConfig"]>;

/**
 * Gives each named field the switch 1, so `shown("diagnosis")` is `{ diagnosis: 1 }`. The
 * parameter's type rejects names that aren't fields; `type` isn't one of them and is therefore
 * written separately above the spread.
 */
const shown = (...fields: (keyof Fields)[]): Fields => Object.fromEntries(fields.map((field) => [field, 1]));

/**
 * The fields of a doctor's consultation sheet before he has chosen his own. The birth history has no switch: its row
 * appears where one was written.
 */
export const defaultFieldConfig = {
  medicalRecord: {
    type: 0,
    ...shown(
      "chiefComplaint",
      "presentHistory",
      "pastHistory",
      "allergicHistory",
      "birthHistory",
      "physicalExamination",
      "chineseExamination",
      "diagnosis",
      "syndrome",
    ),
  },
  dentistryMedicalRecord: shown(
    "chiefComplaint",
    "presentHistory",
    "pastHistory",
    "allergicHistory",
    "birthHistory",
    "dentistryExaminations",
    "auxiliaryExaminations",
    "diagnosis",
    "treatmentPlans",
    "disposals",
    "doctorAdvice",
  ),
  dentistryMedicalRecordRevisit: shown(
    "chiefComplaint",
    "birthHistory",
    "dentistryExaminations",
    "diagnosis",
    "disposals",
    "doctorAdvice",
  ),
  ophthalmologyMedicalRecord: shown(
    "chiefComplaint",
    "presentHistory",
    "pastHistory",
    "allergicHistory",
    "wearGlassesHistory",
    "eyeExamination",
    "diagnosis",
    "treatmentPlans",
  ),
  prescription: { westernSwitch: 1, infusionSwitch: 1, chineseSwitch: 1, externalSwitch: 1 },
  astPrescription: { westernSwitch: 1, infusionSwitch: 1 },
  diagnosisTreatment: { supportInputDays: TreatmentUsageMethod.DailyTreatment },
};
