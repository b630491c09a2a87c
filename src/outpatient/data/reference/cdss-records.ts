import { JsonProperty } from "@/common-base-module/json-mapper";
import { PrescriptionChineseForm, PrescriptionFormItem } from "../prescription/prescription-forms";
import { PrescriptionTemplate, PrescriptionTemplateInfo } from "../prescription/prescription-templates";

/** The usual usage of a medicine. The members have the same meaning as in a line of a prescription. */
export interface CDSSMedicineSuggestUsage {
  goodsId?: string;
  medicineCadn?: string;
  ast?: number;
  usage?: string;
  freq?: string;
  dosage?: string;
  dosageUnit?: string;
  days?: number;
  ivgtt?: number;
  ivgttUnit?: string;
  specialRequirement?: string;
  unit?: string;
  unitCount?: number;
  useDismounting?: number;
}

/** A herbal prescription suggested for a diagnosis. */
export class PrescriptionExam {
  /** the syndrome for which it is suggested */
  symptomName?: string;
  common?: number;
  selected?: boolean;
  @JsonProperty({ type: Array, clazz: PrescriptionFormItem })
  prescriptionFormItems?: PrescriptionFormItem[];

  /** Converts the suggestion to a template, so that it can be added to a sheet in the same way. */
  tansExam2TemplateDetail(): PrescriptionTemplate {
    const form = new PrescriptionChineseForm();
    form.doseCount = 1;
    form.prescriptionFormItems = this.prescriptionFormItems;
    const template = new PrescriptionTemplate();
    template.detail = new PrescriptionTemplateInfo();
    template.detail.prescriptionChineseForms = [form];
    return template;
  }
}

/** A question or examination that is suggested. */
export interface SuggestedCheck {
  name?: string;
}

export class GetDiagnosisRspData {
  diseaseGuid?: string;
  diseaseName?: string;
  isSerious?: number;
  /** the rank of its probability; 1 is the most likely */
  level?: number;
  concomitantSymptom?: SuggestedCheck[];
  physicalExam?: SuggestedCheck[];
  biochemicalExam?: SuggestedCheck[];
  therapyExam?: SuggestedCheck[];
  @JsonProperty({ type: Array, clazz: PrescriptionExam })
  prescriptionExam?: PrescriptionExam[];
}

/** The complete reply with western diagnoses. */
export class GetDiagnosisRsp {
  @JsonProperty({ type: Array, clazz: GetDiagnosisRspData })
  data?: GetDiagnosisRspData[];
}

export class GetAiDiagnosisRspDate {
  @JsonProperty({ type: Array, clazz: GetDiagnosisRspData })
  list?: GetDiagnosisRspData[];
}

export interface DiseaseSymptom {
  symptomType?: string;
  symptomName?: string;
  symptomBoost?: number;
  symptomCommon?: number;
}

export interface SuggestDiseaseSource {
  diseaseId?: string;
  diseaseName?: string;
  diseaseType?: number;
  diseaseCommon?: number;
  diseaseSerious?: number;
  /** 1: a notifiable infectious disease */
  diseaseEpidemic?: number;
  diseaseSex?: string;
  diseaseSymptoms?: DiseaseSymptom[];
}

/** A result of the search for diseases. */
export class SuggestDiseaseItem {
  index?: string;
  type?: string;
  id?: string;
  score?: number;
  source?: SuggestDiseaseSource;
}

/** An acupuncture point or a group of points. */
export interface AcupunctureNode {
  id?: string;
  name?: string;
  namePy?: string;
  namePyFirst?: string;
  children?: AcupunctureNode[];
  /** for a point, 1: exists on both sides of the body */
  type?: number;
  /** whether it is the heading of a school in the list of points */
  __isSecondary?: boolean;
  /** whether it belongs to the tree of the body's regions */
  __isBodyPosition?: boolean;
}

/** The complete reply with acupuncture points. */
export interface AcupunctureData {
  data?: {
    acupuncture?: AcupunctureNode[];
    schoolAcupuncture?: AcupunctureNode[];
    bodyPosition?: AcupunctureNode;
  };
}
