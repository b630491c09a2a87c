import { FormCheckBox, type FormDataDetail, type FormDetail } from "./forms";

export interface QAItem {
  question: string;
  answer: string;
}

export class FormUtils {
  /** The questions in their order. While nothing is filled in, each says what kind of answer it takes. */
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
