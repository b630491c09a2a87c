import type { FileType } from "@/base-ui/utils/file-types";
import { JsonProperty } from "@/common-base-module/json-mapper";
import type { QuestionSheetFieldsType } from "./question-sheet-codes";

/** A questionnaire that a doctor can choose. */
export interface SelectConsultationSheetList {
  id: string;
  name: string;
  type?: number;
  key?: string;
  version?: number;
}

export interface SelectConsultationSheet {
  rows?: SelectConsultationSheetList[];
  offset?: number;
  limit?: number;
  total?: number;
}

export interface QuestionSheetFile {
  fileName: string;
  url: string;
  fileType: FileType;
  /** in pixels; 0 when unknown */
  imageHeight: number;
  imageWidth: number;
}

/**
 * By the kind of question: the value of the chosen option, those of several, a text with "<br/>" for line breaks, a number
 * or a day as text, files. Nothing when there is no answer. Questionnaires may number their options.
 */
export type QuestionSheetAnswer = OptionValue | OptionValue[] | QuestionSheetFile[];

export type OptionValue = string | number;

interface AddQuestionnaireSheetOption {
  label: string;
  value: OptionValue;
  /** Whoever chooses it needs the doctor's attention. */
  unusual?: boolean;
}

export class AddQuestionnaireSheetField {
  id?: string;
  /** names the question among the answers */
  key = "";
  type?: QuestionSheetFieldsType;
  label?: string;
  rules?: { required?: boolean };
  /** decimal places of a number */
  precision?: number;
  options?: AddQuestionnaireSheetOption[];
  value?: QuestionSheetAnswer;
  /** what of a stored answer needed the doctor's attention; nothing once the answer is another */
  unusualValues?: string[];
}

/** A questionnaire with its questions. */
export class AddQuestionnaireSheet {
  id?: string;
  name?: string;
  key?: string;
  version?: number;
  status?: number;
  type?: number;
  @JsonProperty({ type: Array, clazz: AddQuestionnaireSheetField })
  fields?: AddQuestionnaireSheetField[];
}

export interface SubmitQuestionnaireSheetFormData {
  key: string;
  label?: string | undefined;
  type?: QuestionSheetFieldsType | undefined;
  value?: QuestionSheetAnswer | undefined;
  /** the title above the question */
  groupName?: string | undefined;
  /** what of the answer needs the doctor's attention, as it is read */
  unusualValues?: string[] | undefined;
}

/** A questionnaire that was filled in for a visit, as it is sent. */
export interface SubmitQuestionnaireSheet {
  id?: string | undefined;
  patientId?: string | undefined;
  chainId?: string | undefined;
  clinicId?: string | undefined;
  /** the visit's consultation sheet, once the service knows it */
  outpatientSheetId?: string | undefined;
  /** of the stored answers */
  formDataId?: string | undefined;
  form?: Pick<AddQuestionnaireSheet, "id" | "name" | "key" | "version" | "status" | "type"> | undefined;
  formData?: SubmitQuestionnaireSheetFormData[] | undefined;
  /** 1: new */
  status?: number | undefined;
}

export interface CheckQuestionSheet extends SubmitQuestionnaireSheet {
  formId?: string | undefined;
}
