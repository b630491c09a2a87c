import { JsonProperty } from "@/common-base-module/json-mapper";
import { PrescriptionChineseForm, PrescriptionFormItem } from "../prescription/prescription-forms";
import { PrescriptionTemplate, PrescriptionTemplateInfo } from "../prescription/prescription-templates";

/** How a medicine is usually taken; the members mean what they mean on a prescription's line. */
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

/** A herbal prescription that suits a diagnosis. */
export class PrescriptionExam {
  /** the syndrome that it is for */
  symptomName?: string;
  common?: number;
  selected?: boolean;
  @JsonProperty({ type: Array, clazz: PrescriptionFormItem })
  prescriptionFormItems?: PrescriptionFormItem[];

  /** The suggestion as a template, so that it joins a sheet as templates do. */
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

/** Something to ask or to examine. */
export interface SuggestedCheck {
  name?: string;
}

export class GetDiagnosisRspData {
  diseaseGuid?: string;
  diseaseName?: string;
  isSerious?: number;
  /** the likeliest first, from 1 */
  level?: number;
  concomitantSymptom?: SuggestedCheck[];
  physicalExam?: SuggestedCheck[];
  biochemicalExam?: SuggestedCheck[];
  therapyExam?: SuggestedCheck[];
  @JsonProperty({ type: Array, clazz: PrescriptionExam })
  prescriptionExam?: PrescriptionExam[];
}

/** The whole reply of the western diagnosis request. */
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

/** A hit of the disease search. */
export class SuggestDiseaseItem {
  index?: string;
  type?: string;
  id?: string;
  score?: number;
  source?: SuggestDiseaseSource;
}

/** A point, or a group of points. */
export interface AcupunctureNode {
  id?: string;
  name?: string;
  namePy?: string;
  namePyFirst?: string;
  children?: AcupunctureNode[];
  /** of a point, 1: there is one on each side of the body */
  type?: number;
  /** the heading of a school among its points */
  __isSecondary?: boolean;
  /** in the tree of the body's regions */
  __isBodyPosition?: boolean;
}

/** The whole reply of the acupuncture request. */
export interface AcupunctureData {
  data?: {
    acupuncture?: AcupunctureNode[];
    schoolAcupuncture?: AcupunctureNode[];
    bodyPosition?: AcupunctureNode;
  };
}
