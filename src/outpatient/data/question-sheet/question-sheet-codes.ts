// Shared with the service, so this file imports nothing.

/** The kinds of questions on a questionnaire. */
export enum QuestionSheetFieldsType {
  /** the title of a group; it takes no answer */
  Divider = "Divider",
  RadioGroup = "RadioGroup",
  CheckboxGroup = "CheckboxGroup",
  Textarea = "Textarea",
  InputNumber = "InputNumber",
  Input = "Input",
  DatePicker = "DatePicker",
  /** tells who the patient is; it takes no answer */
  PatientInfo = "PatientInfo",
  /** pictures */
  FileUploader = "FileUploader",
}
