// Shared with the service, so this file imports nothing.

/** The kinds of fields that a form may have, with the names that its readers see. */
export const formKinds = {
  FormInput: "填空",
  FormTextArea: "问答",
  FormNumber: "数字",
  FormDate: "日期",
  FormRadio: "单选",
  FormCheckBox: "多选",
  /** a picture explains itself */
  FormImage: "",
} as const;

export type FormKind = keyof typeof formKinds;
