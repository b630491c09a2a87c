/*
 * Turns a medical record into the list of titled texts that the sheet shows. recordTexts builds an
 * entry for every field, whether it is filled or not, with the clinic's settings deciding on its
 * show flag. shownRows then drops the entries that are neither switched on nor filled, and sorts
 * the others by the clinic's places. Fields written for groups of teeth carry their rows as well
 * as a joined text, so both functions can treat all fields alike. Nothing here changes the record.
 */
import { StringUtils } from "@/base-ui/utils/string-utils";
import { TimeUtils } from "@/common-base-module/time-utils";
import type { OutpatientConfig } from "@/data/medical-record/field-config";
import { MedicalRecord } from "@/data/medical-record/medical-record";
import type { DentistryMedicalRecordItem, DiagnosisInfo } from "@/data/medical-record/record-parts";
import { userCenter } from "@/user-center/user-center";

/** What is said about one group of teeth. */
interface ToothText {
  /**
   * The record's own row and not a copy, so changing it would change the record.
   */
  item: DentistryMedicalRecordItem<any>;
  toothNos: number[] | undefined;
  /**
   * Empty when the row has no value, though it may still have teeth.
   */
  text: string;
}

/** A field of the medical record, as the sheet shows it. */
export interface RecordText {
  /** its name in the settings and rules of the clinic */
  field: string;
  title: string;
  /**
   * What the settings say. It isn't final, because shownRows also keeps a field that has text.
   */
  show: boolean;
  /**
   * Also filled for fields with teeth, where it tells shownRows whether anything is written.
   */
  text: string;
  /** in place of the text */
  teeth?: ToothText[];
  /** Whether there can be several groups of teeth. */
  canAddTeeth?: boolean;
}

/**
 * Taken out of StringUtils so that it can be handed to teethOf as a function.
 */
const { readable } = StringUtils;

/**
 * Names that are missing or empty are dropped before joining, so no separator stands alone: "a",
 * "" and "b" give a and b with one separator between them.
 */
const diagnosisNames = (diagnoses: DiagnosisInfo[]): string =>
  diagnoses
    .map(({ name }) => readable(name))
    .filter(Boolean)
    .join(StringUtils.specialComma);

/**
 * Makes the part of an entry that depends on teeth, to be spread into it. The default covers
 * undefined rows only, not null. Several groups are allowed unless the caller says otherwise.
 */
function teethOf<Value>(
  rows: readonly DentistryMedicalRecordItem<Value>[] = [],
  textOf: (value: Value) => string,
  canAddTeeth = true,
): Pick<RecordText, "text" | "teeth" | "canAddTeeth"> {
  // Rows keep their order and number, even those without a value, so a position here is also the
  // row's position in the record. With the values "a", null and "b" there are three groups, and
  // the joined text is "ab".
  const teeth = rows.map((item) => ({
    item,
    toothNos: item?.toothNos,
    text: item?.value == null ? "" : textOf(item.value),
  }));
  return { text: teeth.map(({ text }) => text).join(""), teeth, canAddTeeth };
}

/** All fields that a record can have, in the order in which a doctor asks for them. */
export function recordTexts(config: OutpatientConfig, record = new MedicalRecord()): RecordText[] {
  // Without a clinic this is false, and the fields are built as for a clinic that isn't a dental
  // one.
  const isDentistry = !!userCenter.clinic?.isDentistryClinic;
  // Dentists get the diagnoses by groups of teeth, others the single text. Only the first form has
  // teeth, and that is what tells the sheet which of the two to show.
  const diagnosis = isDentistry
    ? teethOf(record.extendDiagnosisInfos, diagnosisNames)
    : { text: readable(record.diagnosis) };
  // The order matters beyond this function, since shownRows keeps it among fields with the same
  // place. Two entries share the title 口腔检查 but are different fields: oralExamination passes its
  // JSON text on as it is, or an empty text when the list in it is empty, so that "[]" doesn't
  // count as written; dentistryExaminations has rows of teeth. Birth history, eye examination and
  // 戴镜史 need content as well as their switch, so they don't appear as empty fields.
  return [
    {
      field: "chiefComplaint",
      title: "主诉",
      show: config.showChiefComplaint,
      text: readable(record.chiefComplaint),
    },
    {
      field: "symptomTime",
      title: "发病日期",
      show: config.showOnsetTime,
      text: TimeUtils.formatDate(record.symptomTime) ?? "",
    },
    {
      field: "presentHistory",
      title: "现病史",
      show: config.showPresentHistory,
      text: readable(record.presentHistory),
    },
    {
      field: "pastHistory",
      title: "既往史",
      show: config.showPastHistory,
      text: readable(record.pastHistory),
    },
    {
      field: "familyHistory",
      title: "家族史",
      show: config.showFamilyHistory,
      text: readable(record.familyHistory),
    },
    {
      field: "allergicHistory",
      title: "过敏史",
      show: config.showAllergicHistory,
      text: readable(record.allergicHistory),
    },
    {
      field: "personalHistory",
      title: "个人史",
      show: config.showPersonalHistory,
      text: readable(record.personalHistory),
    },
    {
      field: "obstetricalHistory",
      title: "月经婚育史",
      show: config.showObstetricalHistory,
      text: StringUtils.getObstetricalHistoryStr(record.obstetricalHistoryDisplay) ?? "",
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
    },
    {
      field: "physicalExamination",
      title: "体格检查",
      show: config.showPhysicalExamination,
      text: readable(record.physicalExamination),
    },
    {
      field: "chineseExamination",
      title: "望闻切诊",
      show: config.showChineseExamination,
      text: readable(record.chineseExamination),
    },
    {
      field: "tongue",
      title: "舌象",
      show: config.showTongue,
      text: readable(record.tongue),
    },
    {
      field: "pulse",
      title: "脉象",
      show: config.showPulse,
      text: readable(record.pulse),
    },
    {
      field: "oralExamination",
      title: "口腔检查",
      show: config.showOralExamination,
      text: StringUtils.jsonList(record.oralExamination).length > 0 ? record.oralExamination! : "",
    },
    {
      field: "dentistryExaminations",
      title: "口腔检查",
      show: config.dentistryExaminations,
      ...teethOf(record.dentistryExaminations, readable),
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
      ...teethOf(record.auxiliaryExaminations, readable, isDentistry),
    },
    { field: "diagnosis", title: "诊断", show: config.showDiagnosis, ...diagnosis },
    {
      field: "syndromeTreatment",
      title: "辨证论治",
      show: config.showDialecticalTreatment,
      text: readable(record.syndromeTreatment),
    },
    {
      field: "syndrome",
      title: "辨证",
      show: config.showSyndrome,
      text: readable(record.syndrome),
    },
    {
      field: "therapy",
      title: "治法",
      show: config.showTherapy,
      text: readable(record.therapy),
    },
    {
      field: "chinesePrescription",
      title: "方药",
      show: config.showChinesePrescriptionInfo,
      text: readable(record.chinesePrescription),
    },
    {
      field: "treatmentPlans",
      title: "治疗计划",
      show: config.showTreatmentPlans,
      ...teethOf(record.treatmentPlans, readable, isDentistry),
    },
    {
      field: "disposals",
      title: "处置",
      show: config.showDisposals,
      ...teethOf(record.disposals, readable, isDentistry || config.canAddMoreDisposals),
    },
    {
      field: "doctorAdvice",
      title: "医嘱",
      // only dentists have a switch for it
      show: !isDentistry || config.doctorAdvice,
      text: readable(record.doctorAdvice),
    },
    {
      field: "prognosis",
      title: "预后",
      show: config.showPrognosis,
      text: readable(record.prognosis),
    },
  ];
}

/**
 * The fields that the doctor has chosen, as the clinic orders them. Fields without a place come first. What is written
 * is always shown: a colleague or, before he made it a revisit, the doctor himself may have had other fields.
 */
export function shownRows<Row extends RecordText>(rows: readonly Row[], config: OutpatientConfig): Row[] {
  // A field that has no settings, or settings without a sort, gets place 0. With places 3 for
  // tongue, 1 for diagnosis and none for pulse, the order is pulse, diagnosis, tongue.
  const placeOf = ({ field }: Row) => config.getCurrentOnlineMedicalRecordConfig(field)?.sort ?? 0;
  // A text is enough to keep a field that is switched off. The filter makes a new array, so
  // sorting in place leaves the caller's rows alone. The sort is stable: fields with equal places
  // stay in the order in which they came.
  return rows.filter(({ show, text }) => show || text).sort((one, other) => placeOf(one) - placeOf(other));
}
