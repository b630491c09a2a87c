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
 * Depends on the kind of question: the value of the chosen option or of several, a text with "<br/>" for line breaks, a
 * number or day as text, or files. Undefined without an answer. The values of options can be numbers.
 */
export type QuestionSheetAnswer = OptionValue | OptionValue[] | QuestionSheetFile[];

export type OptionValue = string | number;

interface AddQuestionnaireSheetOption {
  label: string;
  value: OptionValue;
  /** Whether this choice needs the doctor's attention. */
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
  /** the parts of a stored answer that need the doctor's attention; removed when the answer changes */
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
  /** the parts of the answer that need the doctor's attention; only sent by the service */
  unusualValues?: string[] | undefined;
}

/** A questionnaire that was filled in for a visit, as it is sent. */
/** The answers of questionnaires that are being filled in, by the id of the questionnaire or of the one filled in before. */
export type BegunAnswers = Record<string, SubmitQuestionnaireSheetFormData[]>;

export interface SubmitQuestionnaireSheet {
  id?: string | undefined;
  patientId?: string | undefined;
  chainId?: string | undefined;
  clinicId?: string | undefined;
  /** the visit's consultation sheet, once the service knows it */
  outpatientSheetId?: string | undefined;
  /** id of the stored answers */
  formDataId?: string | undefined;
  form?: Pick<AddQuestionnaireSheet, "id" | "name" | "key" | "version" | "status" | "type"> | undefined;
  formData?: SubmitQuestionnaireSheetFormData[] | undefined;
  /** 1: new */
  status?: number | undefined;
}

export interface CheckQuestionSheet extends SubmitQuestionnaireSheet {
  formId?: string | undefined;
}
