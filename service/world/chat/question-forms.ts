/*
 * Defines the questionnaires for chats in a short notation and expands them into the structure
 * that the client shows. Each lookup builds a new object, and an unknown id gives undefined, which
 * the caller has to handle.
 */
import type { FormKind } from "../../../src/data/forms/form-kinds";

interface Question {
  kind: FormKind;
  label: string;
  options?: string[];
}

const question = (kind: FormKind, label: string, options?: string[]): Question => ({
  kind,
  label,
  ...(options && { options }),
});

/** The questionnaires that a doctor can send in a chat. */
const forms: { id: string; name: string; sex?: "男" | "女"; questions: Question[] }[] = [
  {
    id: "question-form-general",
    name: "通用问诊单",
    questions: [
      question("FormTextArea", "哪里不舒服？持续多久了？"),
      question("FormRadio", "有没有发热？", ["没有", "低于38.5℃", "38.5℃以上"]),
      question("FormCheckBox", "睡眠和胃口", ["睡眠好", "入睡困难", "胃口好", "食欲差"]),
      question("FormInput", "正在服用的药物"),
      question("FormImage", "舌面照片"),
    ],
  },
  {
    id: "question-form-women",
    name: "女性健康问诊单",
    sex: "女",
    questions: [
      question("FormDate", "末次月经第一天"),
      question("FormNumber", "月经周期（天）"),
      question("FormRadio", "是否怀孕或备孕？", ["都没有", "已怀孕", "备孕中"]),
    ],
  },
];

/**
 * Ids count from 1 by position, so the second question of the women's form is
 * "question-form-women-2". Answers are stored under these ids, so a question's place in the list
 * decides its key.
 */
const components = (id: string, questions: Question[]) =>
  questions.map(({ kind, label, options }, index) => ({
    _id: `${id}-${index + 1}`,
    kind,
    label,
    options: options?.map((value) => ({ label: value, value })),
  }));

/**
 * Forms without a sex suit everyone, and a patient of unknown sex is offered all of them. With
 * "男", only the general form remains.
 */
export const questionFormsFor = (sex: string | undefined) =>
  forms.filter((form) => !form.sex || !sex || form.sex === sex);

/** A questionnaire in the client's form. */
export function questionForm(id: string) {
  const form = forms.find((one) => one.id === id);
  return (
    form && {
      _id: id,
      formId: id,
      name: form.name,
      formType: 1,
      version: 1,
      components: components(id, form.questions),
    }
  );
}
