import { JsonProperty } from "@/common-base-module/json-mapper";
import type { ReportType } from "@/data/examination/report-type";

/** A structured entry of the menstrual and obstetric history; the other entries are plain texts. */
export class ObstetricalHistory {
  type?: "pregnant" | "menstruation";
  pregnantCount?: number;
  birthCount?: number;
  menophaniaAge?: number;
  /** number of days, as minimum and maximum */
  menstruationDays?: number[];
  menstrualCycle?: number[];
  /** first day of the last period */
  menopauseDate?: string;
  menopauseAge?: number;
  menopauseTab?: unknown;
}

export class EpidemiologicalListItem {
  label?: string;
  /** "是", "否", "有" or "无"; older records hold 1 or 0, as number or text */
  value?: string | number;
  /** whether the item summarises all suspicious symptoms */
  isSuspicious?: boolean;
}

export class EpidemiologicalHistoryObj {
  /** who the answers are about: the patient or a companion */
  patientChecked?: boolean;
  attendantChecked?: boolean;
  @JsonProperty({ type: Array, clazz: EpidemiologicalListItem })
  suspiciousList?: EpidemiologicalListItem[];
  /** the screening questions */
  @JsonProperty({ type: Array, clazz: EpidemiologicalListItem })
  symptomList?: EpidemiologicalListItem[];
}

/** An entry of a dental record with the teeth that it concerns. */
export class DentistryMedicalRecordItem<Value = string> {
  toothNos?: number[];
  value?: Value;
}

/** Quadrants of the mouth, as the dentist sees them. */
export const PositionsStrObj = {
  topLeft: "topLeft",
  topRight: "topRight",
  bottomRight: "bottomRight",
  bottomLeft: "bottomLeft",
} as const;

/** An entry of `oralExamination`: findings with the teeth that have them. Free texts have no teeth. */
export class OralExaminationItem {
  positions?: { position?: keyof typeof PositionsStrObj; dataNo?: number[] }[];
  describes?: string[];
}

export interface DiagnosisInfo {
  name?: string;
  code?: string;
  type?: string | number;
  hint?: string;
}

export interface EyeExaminationItem {
  /** the part of the eye */
  name?: string;
  rightEyeValue?: string;
  leftEyeValue?: string;
}

/** Names of the diagnosed notifiable diseases, by legal class. */
export class InfectiousDiseases {
  classA: string[] = [];
  classB: string[] = [];
  classC: string[] = [];

  get hasInfectiousDiseases(): boolean {
    return this.classA.length + this.classB.length + this.classC.length > 0;
  }
}

/** An examination ordered during a visit, with the ids needed to open its report. */
export class ExamItems {
  examinationSheetId?: string;
  examinationName?: string;
  patientOrderId?: string;
  outpatientFormItemId?: string;
  chargeSheetId?: string;
  chargeFormItemId?: string;
  status?: number;
  type?: ReportType;
  created?: string;
}
