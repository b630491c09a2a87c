import { FormCheckBox, type FormDataDetail, type FormDetail } from "./forms";

export interface QAItem {
  question: string;
  answer: string;
}

export class FormUtils {
  /**
   * The form's questions in order, with their answers. While a form is empty, each question shows its kind of answer
   * instead.
   */
  static extractQAList(formDetail?: FormDetail, formDataDetail?: FormDataDetail): QAItem[] | undefined {
    const values = formDataDetail?.values;
    return formDetail?.components.map((component) => {
      if (!values) return { question: component.labelWithType, answer: "" };
      const stored = values[component._id ?? ""]?.formatValue ?? "";
      const answer = component instanceof FormCheckBox ? stored.replaceAll("|", "、") : stored;
      return { question: component.label ?? "", answer };
    });
  }
}
