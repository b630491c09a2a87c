import { JsonProperty } from "@/common-base-module/json-mapper";
import type { ReportType } from "@/data/examination/report-type";

/** A typed entry of the menstrual and childbearing history; the others are plain texts. */
export class ObstetricalHistory {
  type?: "pregnant" | "menstruation";
  pregnantCount?: number;
  birthCount?: number;
  menophaniaAge?: number;
  /** days, the fewest and the most */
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
  /** stands for the whole list of suspicious symptoms */
  isSuspicious?: boolean;
}

export class EpidemiologicalHistoryObj {
  /** whom the answers are about */
  patientChecked?: boolean;
  attendantChecked?: boolean;
  @JsonProperty({ type: Array, clazz: EpidemiologicalListItem })
  suspiciousList?: EpidemiologicalListItem[];
  /** the screening questions */
  @JsonProperty({ type: Array, clazz: EpidemiologicalListItem })
  symptomList?: EpidemiologicalListItem[];
}

/** A row of a dentist's record. */
export class DentistryMedicalRecordItem<Value = string> {
  toothNos?: number[];
  value?: Value;
}

/** Quarters of the mouth, as the dentist looks at it. */
export const PositionsStrObj = {
  topLeft: "topLeft",
  topRight: "topRight",
  bottomRight: "bottomRight",
  bottomLeft: "bottomLeft",
} as const;

/** An entry of a record's `oralExamination`: findings and the teeth that have them, none for a free text. */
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

/** Names of diagnosed notifiable diseases by legal class. */
export class InfectiousDiseases {
  classA: string[] = [];
  classB: string[] = [];
  classC: string[] = [];

  get hasInfectiousDiseases(): boolean {
    return this.classA.length + this.classB.length + this.classC.length > 0;
  }
}

/** An examination that was ordered on a visit, with what opens its report. */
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
