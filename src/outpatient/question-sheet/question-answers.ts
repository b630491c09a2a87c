import { QuestionSheetFieldsType } from "./question-sheet-codes";
import type { AddQuestionnaireSheetField, CheckQuestionSheetFormData } from "./question-sheet-records";

const { Divider, PatientInfo } = QuestionSheetFieldsType;

const takesAnswer = ({ type }: AddQuestionnaireSheetField): boolean => type !== Divider && type !== PatientInfo;

const isAnswered = ({ value }: AddQuestionnaireSheetField): boolean =>
  typeof value === "string" ? value.trim() !== "" : !!value?.length;

export function countQuestions(fields: readonly AddQuestionnaireSheetField[]): { asked: number; answered: number } {
  const questions = fields.filter(takesAnswer);
  return { asked: questions.length, answered: questions.filter(isAnswered).length };
}

/** The first question that can't be left out, and was. */
export const missingAnswer = (fields: readonly AddQuestionnaireSheetField[]): AddQuestionnaireSheetField | undefined =>
  fields.find((field) => takesAnswer(field) && field.rules?.required && !isAnswered(field));

function unusualValues({ options = [], value }: AddQuestionnaireSheetField): string[] {
  const chosen: readonly unknown[] = Array.isArray(value) ? value : [value];
  return options.filter((option) => option.unusual && chosen.includes(option.value)).map(({ label }) => label);
}

/** What is stored of a questionnaire: every answer, with what it was asked. */
export function answersOf(fields: readonly AddQuestionnaireSheetField[]): CheckQuestionSheetFormData[] {
  const answers: CheckQuestionSheetFormData[] = [];
  let groupName: string | undefined;
  for (const field of fields) {
    const { key, label, type, value } = field;
    if (type === Divider) groupName = label;
    if (takesAnswer(field) && isAnswered(field))
      answers.push({ key, label, type, value, groupName, unusualValues: unusualValues(field) });
  }
  return answers;
}

/** The questions with the answers that were stored. */
export function withAnswers(
  fields: readonly AddQuestionnaireSheetField[],
  answers: readonly CheckQuestionSheetFormData[] = [],
): AddQuestionnaireSheetField[] {
  const values = new Map(answers.map(({ key, value }) => [key, value]));
  return fields.map((field) => Object.assign({}, field, { value: values.get(field.key) }));
}
