import { UniqueKey } from "@/base-ui/navigator/route";
import { bothOnTopOf, listOnTopOf, picturesOnTopOf } from "@/common-base-module/merge";
import { QuestionSheetFieldsType } from "../data/question-sheet/question-sheet-codes";
import type {
  AddQuestionnaireSheetField,
  OptionValue,
  QuestionSheetAnswer,
  QuestionSheetFile,
  SubmitQuestionnaireSheetFormData,
} from "../data/question-sheet/question-sheet-records";

const { Divider, PatientInfo, Input, Textarea, FileUploader } = QuestionSheetFieldsType;

const takesAnswer = ({ type }: AddQuestionnaireSheetField): boolean => type !== Divider && type !== PatientInfo;

export const isAnswered = ({ value }: AddQuestionnaireSheetField): boolean =>
  Array.isArray(value) ? value.length > 0 : !!value?.toString().trim();

export function countQuestions(fields: readonly AddQuestionnaireSheetField[]): { asked: number; answered: number } {
  const questions = fields.filter(takesAnswer);
  return { asked: questions.length, answered: questions.filter(isAnswered).length };
}

/** The first required question without an answer. */
export const missingAnswer = (fields: readonly AddQuestionnaireSheetField[]): AddQuestionnaireSheetField | undefined =>
  fields.find((field) => takesAnswer(field) && field.rules?.required && !isAnswered(field));

function unusualIn({ options = [], value, unusualValues }: AddQuestionnaireSheetField): string[] {
  if (unusualValues) return unusualValues;
  const chosen: readonly unknown[] = Array.isArray(value) ? value : [value];
  return options.filter((option) => option.unusual && chosen.includes(option.value)).map(({ label }) => label);
}

/** What is stored of a questionnaire: every answer, with what it was asked. */
export function answersOf(fields: readonly AddQuestionnaireSheetField[]): SubmitQuestionnaireSheetFormData[] {
  const answers: SubmitQuestionnaireSheetFormData[] = [];
  let groupName: string | undefined;
  for (const field of fields) {
    const { key, label, type, value } = field;
    if (type === Divider) groupName = label;
    if (takesAnswer(field) && isAnswered(field))
      answers.push({ key, label, type, value, groupName, unusualValues: unusualIn(field) });
  }
  return answers;
}

export function hasSameAnswers(
  one: readonly SubmitQuestionnaireSheetFormData[] = [],
  other: readonly SubmitQuestionnaireSheetFormData[] = [],
): boolean {
  const textOf = (answers: typeof one) => JSON.stringify(answers.map(({ key, value }) => [key, value]));
  return textOf(one) === textOf(other);
}

interface Merged {
  answers: SubmitQuestionnaireSheetFormData[];
  /** what others have chosen where the user has chosen something else; `answers` has the user's own choice */
  contested: SubmitQuestionnaireSheetFormData[];
}

const questionOf = ({ key, label, groupName }: SubmitQuestionnaireSheetFormData) =>
  JSON.stringify([key, label, groupName]);

/** The user's answers upon what others have stored since he has `opened` the questionnaire. */
export function answersOnTopOf(
  stored: readonly SubmitQuestionnaireSheetFormData[],
  edited: readonly SubmitQuestionnaireSheetFormData[],
  opened: readonly SubmitQuestionnaireSheetFormData[],
): Merged {
  const contested: SubmitQuestionnaireSheetFormData[] = [];
  const answers = listOnTopOf(stored, edited, opened, questionOf, ({ value }) => value).map((answer) => {
    const [theirs, mine, former] = [stored, edited, opened].map(
      (list) => list.find((one) => questionOf(one) === questionOf(answer))?.value,
    );
    if (!theirs || !mine) return answer;
    if (answer.type === FileUploader) {
      const files = [theirs, mine, former ?? []] as [QuestionSheetFile[], QuestionSheetFile[], QuestionSheetFile[]];
      return { ...answer, value: picturesOnTopOf(...files) };
    }
    if (answer.type === Input || answer.type === Textarea)
      return { ...answer, ...bothOnTopOf({ value: theirs }, { value: mine }, { value: former ?? "" }) };
    const [known, own, earlier] = [theirs, mine, former].map((value) => JSON.stringify(value));
    if (known !== own && known !== earlier && own !== earlier) contested.push({ ...answer, value: theirs });
    return answer;
  });
  return { answers, contested };
}

/**
 * The questions with their stored answers. Each gets a unique id, because questions may share a key or have none.
 * Questions that have been removed since come at the end of their group.
 */
export function withAnswers(
  fields: readonly AddQuestionnaireSheetField[],
  answers: readonly SubmitQuestionnaireSheetFormData[] = [],
): AddQuestionnaireSheetField[] {
  const left = new Set(answers);
  const take = (isMeant: (answer: SubmitQuestionnaireSheetFormData) => boolean) => {
    const found = [...left].find(isMeant);
    if (found) left.delete(found);
    return found;
  };
  let group: string | undefined;
  const asked = fields.map(({ type, key, label }) => {
    if (type === Divider) group = label;
    return take((answer) => (answer.key ?? "") === key && answer.label === label && answer.groupName === group);
  });
  const hasOwnKey = ({ key }: AddQuestionnaireSheetField) =>
    !!key && fields.filter((one) => one.key === key).length === 1;
  const questions = fields.map((field, index): AddQuestionnaireSheetField => {
    // the question's wording may have changed since
    const reworded = () => (hasOwnKey(field) ? take(({ key }) => key === field.key) : undefined);
    const { value, unusualValues } = asked[index] ?? reworded() ?? {};
    const answered = { ...(value !== undefined && choicesIn(field, value)), ...(unusualValues && { unusualValues }) };
    return { ...field, id: field.id ?? UniqueKey(), ...answered };
  });
  for (const answer of left) questions.splice(endOfGroup(questions, answer.groupName), 0, formerQuestion(answer));
  return questions;
}

const formerOption = (value: OptionValue) => ({ label: String(value), value });

/** A stored answer by the values of the form's options. A choice that the form doesn't offer any more stays one. */
function choicesIn(
  { options }: AddQuestionnaireSheetField,
  stored: QuestionSheetAnswer,
): Pick<AddQuestionnaireSheetField, "value" | "options"> {
  if (!options?.length) return { value: stored };
  const chosen = [stored].flat() as OptionValue[];
  // other programs may store the label, or a number as text
  const optionOf = (choice: OptionValue) =>
    options.find(({ value }) => String(value) === String(choice)) ?? options.find(({ label }) => label === choice);
  const values = chosen.map((choice) => optionOf(choice)?.value ?? choice);
  const former = chosen.filter((choice) => !optionOf(choice)).map(formerOption);
  return { value: Array.isArray(stored) ? values : values[0]!, options: [...options, ...former] };
}

function endOfGroup(questions: AddQuestionnaireSheetField[], groupName: string | undefined): number {
  const start = questions.findIndex(({ type, label }) => type === Divider && label === groupName);
  if (start < 0 && groupName) return questions.push({ key: "", type: Divider, label: groupName });
  const end = questions.findIndex(({ type }, index) => index > start && type === Divider);
  return end < 0 ? questions.length : end;
}

/** A question that has been removed since, rebuilt from its answer. Its only options are the chosen ones. */
function formerQuestion({ groupName, ...answer }: SubmitQuestionnaireSheetFormData): AddQuestionnaireSheetField {
  const chosen = [answer.value].flat().filter((value) => typeof value !== "object") as OptionValue[];
  return { ...answer, id: UniqueKey(), options: chosen.map(formerOption) };
}
