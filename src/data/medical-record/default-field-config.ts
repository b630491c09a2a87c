import { type OutpatientConfig, TreatmentUsageMethod } from "./field-config";

type Fields = NonNullable<OutpatientConfig["currentMedicalRecordConfig"]>;

const shown = (...fields: (keyof Fields)[]): Fields => Object.fromEntries(fields.map((field) => [field, 1]));

/** The fields of a doctor's consultation sheet before he has chosen his own. */
export const defaultFieldConfig = {
  medicalRecord: {
    type: 0,
    ...shown(
      "chiefComplaint",
      "presentHistory",
      "pastHistory",
      "allergicHistory",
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
    "dentistryExaminations",
    "auxiliaryExaminations",
    "diagnosis",
    "treatmentPlans",
    "disposals",
    "doctorAdvice",
  ),
  dentistryMedicalRecordRevisit: shown(
    "chiefComplaint",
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
