import type { OutpatientConfig } from "@/data/medical-record/field-config";
import type { MedicalRecord } from "@/data/medical-record/medical-record";
import type { OutPatientInvoicePageBloc } from "../bloc/invoice-bloc";
import { type RecordText, recordTexts } from "../bloc/record-texts";

/** A field of the medical record, with what a tap on it does. */
export interface RecordRow extends RecordText {
  teeth?: (NonNullable<RecordText["teeth"]>[number] & { edit: () => void })[];
  /** begins another row of teeth */
  addRow?: (() => void) | undefined;
  /** Missing if the field is only shown here and filled in elsewhere. */
  edit?: (() => void) | undefined;
}

/** by field: what opens its input page */
const textRequests = {
  chiefComplaint: "saveChiefComplaintInfo",
  symptomTime: "requestChangeOnsetTimeInfo",
  presentHistory: "savePresentHistoryInfo",
  pastHistory: "savePastHistoryInfo",
  familyHistory: "requestSaveFamilyHistoryInfo",
  allergicHistory: "saveAllergicHistoryInfo",
  personalHistory: "savePersonalHistoryInfo",
  obstetricalHistory: "saveObstetricalHistoryInfo",
  epidemiologicalHistory: "requestSaveEpidemiologicalHistoryInfo",
  physicalExamination: "savePhysicalExaminationInfo",
  chineseExamination: "saveChineseExaminationInfo",
  tongue: "saveTongueInfo",
  pulse: "savePulseInfo",
  oralExamination: "saveOralExaminationInfo",
  diagnosis: "saveDiagnosisInfo",
  syndromeTreatment: "saveSyndromeTreatmentInfo",
  syndrome: "saveSyndromeInfo",
  therapy: "saveTherapyInfo",
  chinesePrescription: "saveChinesePrescriptionInfo",
  doctorAdvice: "requestUpdateDoctorAdvices",
  prognosis: "savePrognosisInfo",
} as const;

/** The same for fields that tell tooth by tooth. */
const toothRequests = {
  diagnosis: "requestSaveDentistryDiagnosisInfo",
  dentistryExaminations: "requestSaveOralExaminationInfo",
  auxiliaryExaminations: "requestSaveAuxiliaryExaminationInfo",
  treatmentPlans: "requestSaveTreatmentPlansInfo",
  disposals: "requestSaveDisposalsInfo",
} as const;

/** All fields that a record can have, in the order in which a doctor asks for them. */
export function recordRows(
  bloc: OutPatientInvoicePageBloc,
  config: OutpatientConfig,
  record?: MedicalRecord,
): RecordRow[] {
  return recordTexts(config, record).map((row) => (row.teeth ? toothRow(bloc, row, row.teeth) : textRow(bloc, row)));
}

function textRow(bloc: OutPatientInvoicePageBloc, row: RecordText): RecordRow {
  const request = textRequests[row.field as keyof typeof textRequests];
  return { ...row, teeth: undefined, edit: request && (() => bloc[request]()) };
}

function toothRow(
  bloc: OutPatientInvoicePageBloc,
  row: RecordText,
  texts: NonNullable<RecordText["teeth"]>,
): RecordRow {
  const request = toothRequests[row.field as keyof typeof toothRequests];
  const add = () => bloc[request]();
  const teeth = texts.map((one, index) => ({ ...one, edit: () => bloc[request](one.item, index) }));
  // a tap beside the rows
  const edit = teeth[0]?.edit ?? add;
  return { ...row, teeth, edit, addRow: row.canAddTeeth && teeth.length > 0 ? add : undefined };
}
