// The service imports this file too, so it must not import anything.

/** The kinds of form fields, with their names on the screen. */
export const formKinds = {
  FormInput: "填空",
  FormTextArea: "问答",
  FormNumber: "数字",
  FormDate: "日期",
  FormRadio: "单选",
  FormCheckBox: "多选",
  /** none, because a picture needs no explanation */
  FormImage: "",
} as const;

export type FormKind = keyof typeof formKinds;
