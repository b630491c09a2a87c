import { StringUtils } from "@/base-ui/utils/string-utils";
import { TimeUtils } from "@/common-base-module/time-utils";
import type { OutpatientConfig } from "@/data/medical-record/field-config";
import { MedicalRecord } from "@/data/medical-record/medical-record";
import type { DentistryMedicalRecordItem, DiagnosisInfo } from "@/data/medical-record/record-parts";
import { userCenter } from "@/user-center/user-center";
import type { OutPatientInvoicePageBloc } from "../bloc/invoice-bloc";

/** What is said about one group of teeth. */
interface ToothRow {
  toothNos: number[] | undefined;
  text: string;
  edit: () => void;
}

/** A field of the medical record, as the sheet shows it. */
export interface RecordRow {
  /** its name in the settings and rules of the clinic */
  field: string;
  title: string;
  show: boolean;
  text: string;
  /** in place of the text */
  teeth?: ToothRow[];
  /** begins another row of teeth */
  addRow?: (() => void) | undefined;
  /** Missing if the field is only shown here and filled in elsewhere. */
  edit?: () => void;
}

const { readable } = StringUtils;

const diagnosisNames = (diagnoses: DiagnosisInfo[]): string =>
  diagnoses
    .map(({ name }) => readable(name))
    .filter(Boolean)
    .join(StringUtils.specialComma);

function teethOf<Value>(
  rows: readonly DentistryMedicalRecordItem<Value>[] = [],
  textOf: (value: Value) => string,
  edit: (row?: DentistryMedicalRecordItem<Value>, index?: number) => void,
  canAdd = true,
): Pick<RecordRow, "text" | "teeth" | "addRow" | "edit"> {
  const teeth = rows.map((row, index) => ({
    toothNos: row?.toothNos,
    text: row?.value == null ? "" : textOf(row.value),
    edit: () => edit(row, index),
  }));
  return {
    text: teeth.map(({ text }) => text).join(""),
    teeth,
    // a tap beside the rows
    edit: teeth[0]?.edit ?? (() => edit()),
    addRow: canAdd && teeth.length > 0 ? () => edit() : undefined,
  };
}

/** All fields that a record can have, in the order in which a doctor asks for them. */
export function recordRows(
  bloc: OutPatientInvoicePageBloc,
  config: OutpatientConfig,
  record = new MedicalRecord(),
): RecordRow[] {
  const isDentistry = !!userCenter.clinic?.isDentistryClinic;
  const diagnosis = isDentistry
    ? teethOf(record.extendDiagnosisInfos, diagnosisNames, (...row) => bloc.requestSaveDentistryDiagnosisInfo(...row))
    : { text: readable(record.diagnosis), edit: () => bloc.saveDiagnosisInfo() };
  return [
    {
      field: "chiefComplaint",
      title: "主诉",
      show: config.showChiefComplaint,
      text: readable(record.chiefComplaint),
      edit: () => bloc.saveChiefComplaintInfo(),
    },
    {
      field: "symptomTime",
      title: "发病日期",
      show: config.showOnsetTime,
      text: TimeUtils.formatDate(record.symptomTime) ?? "",
      edit: () => bloc.requestChangeOnsetTimeInfo(),
    },
    {
      field: "presentHistory",
      title: "现病史",
      show: config.showPresentHistory,
      text: readable(record.presentHistory),
      edit: () => bloc.savePresentHistoryInfo(),
    },
    {
      field: "pastHistory",
      title: "既往史",
      show: config.showPastHistory,
      text: readable(record.pastHistory),
      edit: () => bloc.savePastHistoryInfo(),
    },
    {
      field: "familyHistory",
      title: "家族史",
      show: config.showFamilyHistory,
      text: readable(record.familyHistory),
      edit: () => bloc.requestSaveFamilyHistoryInfo(),
    },
    {
      field: "allergicHistory",
      title: "过敏史",
      show: config.showAllergicHistory,
      text: readable(record.allergicHistory),
      edit: () => bloc.saveAllergicHistoryInfo(),
    },
    {
      field: "personalHistory",
      title: "个人史",
      show: config.showPersonalHistory,
      text: readable(record.personalHistory),
      edit: () => bloc.savePersonalHistoryInfo(),
    },
    {
      field: "obstetricalHistory",
      title: "月经婚育史",
      show: config.showObstetricalHistory,
      text: StringUtils.getObstetricalHistoryStr(record.obstetricalHistoryDisplay) ?? "",
      edit: () => bloc.saveObstetricalHistoryInfo(),
    },
    {
      field: "birthHistory",
      title: "出生史",
      show: config.showBirthHistory && !!record.birthHistory,
      text: readable(record.birthHistory),
    },
    {
      field: "epidemiologicalHistory",
      title: "流行病史",
      show: config.showEpidemiologicalHistory,
      text: readable(record.displayEpidemiologicalHistory),
      edit: () => bloc.requestSaveEpidemiologicalHistoryInfo(),
    },
    {
      field: "physicalExamination",
      title: "体格检查",
      show: config.showPhysicalExamination,
      text: readable(record.physicalExamination),
      edit: () => bloc.savePhysicalExaminationInfo(),
    },
    {
      field: "chineseExamination",
      title: "望闻切诊",
      show: config.showChineseExamination,
      text: readable(record.chineseExamination),
      edit: () => bloc.saveChineseExaminationInfo(),
    },
    {
      field: "tongue",
      title: "舌象",
      show: config.showTongue,
      text: readable(record.tongue),
      edit: () => bloc.saveTongueInfo(),
    },
    {
      field: "pulse",
      title: "脉象",
      show: config.showPulse,
      text: readable(record.pulse),
      edit: () => bloc.savePulseInfo(),
    },
    {
      field: "oralExamination",
      title: "口腔检查",
      show: config.showOralExamination,
      text: StringUtils.jsonList(record.oralExamination).length > 0 ? record.oralExamination! : "",
      edit: () => bloc.saveOralExaminationInfo(),
    },
    {
      field: "dentistryExaminations",
      title: "口腔检查",
      show: config.dentistryExaminations,
      ...teethOf(record.dentistryExaminations, readable, (...row) => bloc.requestSaveOralExaminationInfo(...row)),
    },
    {
      field: "eyeExamination",
      title: "眼部检查",
      show: config.showEyeExamination && !!record.eyeExaminationStr,
      text: record.eyeExaminationStr,
    },
    {
      field: "wearGlassesHistory",
      title: "戴镜史",
      show: config.showWearGlassesHistory && !!record.wearGlassesHistory,
      text: readable(record.wearGlassesHistory),
    },
    {
      field: "auxiliaryExaminations",
      title: "辅助检查",
      show: config.showAuxiliaryExaminationInfo,
      ...teethOf(
        record.auxiliaryExaminations,
        readable,
        (...row) => bloc.requestSaveAuxiliaryExaminationInfo(...row),
        isDentistry,
      ),
    },
    { field: "diagnosis", title: "诊断", show: config.showDiagnosis, ...diagnosis },
    {
      field: "syndromeTreatment",
      title: "辨证论治",
      show: config.showDialecticalTreatment,
      text: readable(record.syndromeTreatment),
      edit: () => bloc.saveSyndromeTreatmentInfo(),
    },
    {
      field: "syndrome",
      title: "辨证",
      show: config.showSyndrome,
      text: readable(record.syndrome),
      edit: () => bloc.saveSyndromeInfo(),
    },
    {
      field: "therapy",
      title: "治法",
      show: config.showTherapy,
      text: readable(record.therapy),
      edit: () => bloc.saveTherapyInfo(),
    },
    {
      field: "chinesePrescription",
      title: "方药",
      show: config.showChinesePrescriptionInfo,
      text: readable(record.chinesePrescription),
      edit: () => bloc.saveChinesePrescriptionInfo(),
    },
    {
      field: "treatmentPlans",
      title: "治疗计划",
      show: config.showTreatmentPlans,
      ...teethOf(record.treatmentPlans, readable, (...row) => bloc.requestSaveTreatmentPlansInfo(...row), isDentistry),
    },
    {
      field: "disposals",
      title: "处置",
      show: config.showDisposals,
      ...teethOf(
        record.disposals,
        readable,
        (...row) => bloc.requestSaveDisposalsInfo(...row),
        isDentistry || config.canAddMoreDisposals,
      ),
    },
    {
      field: "doctorAdvice",
      title: "医嘱",
      // only dentists have a switch for it
      show: !isDentistry || config.doctorAdvice,
      text: readable(record.doctorAdvice),
      edit: () => bloc.requestUpdateDoctorAdvices(),
    },
    {
      field: "prognosis",
      title: "预后",
      show: config.showPrognosis,
      text: readable(record.prognosis),
      edit: () => bloc.savePrognosisInfo(),
    },
  ];
}

/** The rows that the doctor has chosen, as the clinic orders them. Rows without a place come first. */
export function shownRows(rows: readonly RecordRow[], config: OutpatientConfig): RecordRow[] {
  const placeOf = ({ field }: RecordRow) => config.getCurrentOnlineMedicalRecordConfig(field)?.sort ?? 0;
  return rows.filter(({ show }) => show).sort((one, other) => placeOf(one) - placeOf(other));
}
