/*
 * Runs the questionnaire page's bloc without rendering the page, and checks what ends up in the
 * visit and on the service. Each test starts with a doctor signed in and a freshly read `visit`,
 * which is expected back at pop after saving or deleting. `open` starts a bloc and waits for its
 * form; later requests take effect asynchronously, so the tests wait for a visible result before
 * going on. How stored answers find their questions is tested on withAnswers directly.
 */
import { signInAs } from "@testing/sign-in";
import { beforeEach, expect, test, vi } from "vitest";
import { DialogIndex, showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { Toast } from "@/base-ui/toast/toast";
import { KIVNetworkError } from "@/net/api-errors";
import type { OutpatientInvoiceDetail } from "../data/consultation-sheet";
import { OutpatientAgent } from "../data/outpatient-agent";
import { QuestionSheetAgent } from "../data/question-sheet/question-sheet-agent";
import { QuestionSheetFieldsType } from "../data/question-sheet/question-sheet-codes";
import {
  OutpatientQuestionSheetDetailPageBloc,
  type QuestionSheetOptions,
} from "./outpatient-question-sheet-detail-page-bloc";
import { answersOf, withAnswers } from "./question-answers";

// Replaces just the question dialog; the rest of the module, with DialogIndex, stays real. Vitest
// hoists this call above the imports, so the bloc gets the replaced dialog too.
vi.mock("@/base-ui/dialog/confirm-dialog", async (load) => ({ ...(await load<object>()), showQueryDialog: vi.fn() }));

const { RadioGroup, InputNumber, Input } = QuestionSheetFieldsType;
const pop = vi.spyOn(KIVNavigator, "pop").mockReturnValue(undefined as never);
vi.spyOn(KIVNavigator, "navigateToPage").mockResolvedValue(undefined);

let visit: OutpatientInvoiceDetail;
beforeEach(async () => {
  vi.clearAllMocks();
  await signInAs("doctor");
  const waiting = (await OutpatientAgent.getOutpatientList())!.result!.find(({ patient }) => patient?.name === "张伟")!;
  visit = await OutpatientAgent.getOutpatientInvoiceDetail(waiting.id!);
});

async function open(options: Omit<QuestionSheetOptions, "outpatientSheetDetail">) {
  const bloc = new OutpatientQuestionSheetDetailPageBloc({ ...options, outpatientSheetDetail: visit });
  await vi.waitFor(() => expect(bloc.currentState.form).toBeDefined());
  // Copies the question as it is now with another value, so its id, key and options go along. The
  // label has to exist in the form; of several equal ones the first is taken.
  const answer = (label: string, value: string | string[] | undefined) =>
    bloc.requestModifyQuestion({ ...bloc.currentState.questionList.find((one) => one.label === label)!, value });
  return { bloc, answer };
}

test("a questionnaire is filled in, read with what stands out, and deleted", async () => {
  const [form] = (await QuestionSheetAgent.getForms()).rows!;
  const created = await open({ id: form!.id });
  created.answer("吸烟", "吸烟");
  created.answer("近一个月的症状", ["发热", "头晕"]);
  await vi.waitFor(() => expect(created.bloc.currentState.questions).toEqual({ asked: 9, answered: 2 }));
  created.bloc.requestSaveConfirm();
  await vi.waitFor(() => expect(KIVNavigator.navigateToPage).toHaveBeenCalled());
  // 饮酒 is still open, so saving shows something through navigateToPage and the page stays.
  expect(pop, "a required answer is missing").not.toHaveBeenCalled();

  created.answer("饮酒", "不饮酒");
  created.bloc.requestSaveConfirm();
  await vi.waitFor(() => expect(pop).toHaveBeenCalledWith(visit));
  // The visit in hand must have taken over the saved sheet just as the service lists it, without
  // the test loading it again.
  const onService = await OutpatientAgent.getOutpatientInvoiceDetail(visit.id!);
  expect(onService.questionSheets).toEqual(visit.questionSheets);

  const sheetId = visit.questionSheets!.at(-1)!.id!;
  const { bloc } = await open({ sheetId });
  expect(bloc.currentState.isEdit).toBe(false);
  // 头晕 was chosen as well but isn't marked as unusual, so it doesn't appear here.
  expect(bloc.currentState.abnormalList.map(({ label, unusualValues }) => [label, unusualValues])).toEqual([
    ["吸烟", ["吸烟"]],
    ["近一个月的症状", ["发热"]],
  ]);

  vi.mocked(showQueryDialog).mockResolvedValue(DialogIndex.positive);
  // Saving already called pop with this visit. Without clearing, the wait below would end before
  // anything is deleted.
  pop.mockClear();
  bloc.requestDeleteQuestionSheet();
  await vi.waitFor(() => expect(pop).toHaveBeenCalledWith(visit));
  expect(visit.questionSheets).toEqual([]);
  await expect(QuestionSheetAgent.getQuestionSheet(sheetId)).rejects.toThrow("问诊单不存在");
});

test("what was stored of an answer stays when the form has changed since", async () => {
  const formData = [
    { key: "q5", label: "吸烟", type: RadioGroup, value: "不吸烟", groupName: "一般情况" },
    { key: "q6", label: "饮酒", type: RadioGroup, value: "不饮酒", groupName: "一般情况" },
    { key: "q3", label: "身高（cm）", type: InputNumber, value: "199", groupName: "一般情况", unusualValues: ["199"] },
    { key: "old", label: "既往手术", type: Input, value: "阑尾切除", groupName: "一般情况", unusualValues: ["手术史"] },
  ];
  const { id } = await QuestionSheetAgent.saveQuestionSheet({ form: { id: "questionnaire-first-visit" }, formData });
  const { bloc, answer } = await open({ sheetId: id! });
  expect(bloc.currentState.abnormalList.map(({ unusualValues }) => unusualValues)).toEqual([["199"], ["手术史"]]);
  bloc.requestChangeSheetEdit();
  answer("正在服用的药物", "阿司匹林");
  bloc.requestSaveConfirm();
  await vi.waitFor(() => expect(pop).toHaveBeenCalledWith(visit));
  const stored = (await QuestionSheetAgent.getQuestionSheet(id!)).formData!;
  expect(stored).toHaveLength(5);
  // The first two are left out of the comparison, because answersOf gives them an unusualValues
  // list, empty here, that they don't have above.
  expect(stored).toEqual(expect.arrayContaining(formData.slice(2)));
});

test("what a colleague has answered meanwhile stays, and another choice is only replaced after a question", async () => {
  const form = await QuestionSheetAgent.getForm("questionnaire-first-visit");
  const answersWith = (changes: Record<string, string>) =>
    answersOf(
      form.fields!.map((field) => {
        // Looked up by label: `changes` overrides the two default answers, and a question without
        // an entry stays unanswered, so answersOf drops it.
        const value = { 吸烟: "不吸烟", 饮酒: "不饮酒", ...changes }[field.label!];
        return value ? { ...field, value } : field;
      }),
    );
  const first = await QuestionSheetAgent.saveQuestionSheet({ form: { id: form.id! }, formData: answersWith({}) });
  const { bloc, answer } = await open({ sheetId: first.id! });
  answer("正在服用的药物", "阿司匹林");
  answer("饮酒", "偶尔饮酒");
  const theirs = { 正在服用的药物: "华法林", 饮酒: "经常饮酒", 最想解决的问题: "失眠" };
  // This has to come after the bloc has opened the sheet, so that the first version is what both
  // sides started from. Spreading `first` keeps the id, hence it is the same sheet.
  await QuestionSheetAgent.saveQuestionSheet({ ...first, formData: answersWith(theirs) });

  vi.mocked(showQueryDialog).mockResolvedValueOnce(DialogIndex.negative);
  await vi.waitFor(() => expect(bloc.currentState.isModified).toBe(true));
  bloc.requestSaveConfirm();
  // 饮酒 was 不饮酒 and became 经常饮酒 there and 偶尔饮酒 here. Three different choices can't be merged, so
  // the user is asked; the texts need no decision.
  await vi.waitFor(() =>
    expect(showQueryDialog).toHaveBeenCalledWith("已在别处填写", "饮酒：经常饮酒", "改为我的答案"),
  );
  expect(pop).not.toHaveBeenCalled();
  vi.mocked(showQueryDialog).mockResolvedValueOnce(DialogIndex.positive);
  bloc.requestSaveConfirm();
  await vi.waitFor(() => expect(pop).toHaveBeenCalledWith(visit));
  const { formData } = await QuestionSheetAgent.getQuestionSheet(first.id!);
  // Both texts about the medicines are kept, the colleague's first, and so is the answer that only
  // the colleague gave.
  expect(Object.fromEntries(formData!.map(({ label, value }) => [label, value]))).toEqual({
    吸烟: "不吸烟",
    饮酒: "偶尔饮酒",
    正在服用的药物: "华法林；阿司匹林",
    最想解决的问题: "失眠",
  });
});

test("one whose reply gets lost comes to the visit once, with the latest answers", async () => {
  const { bloc, answer } = await open({ id: "questionnaire-constitution" });
  const save = QuestionSheetAgent.saveQuestionSheet;
  const lost = new KIVNetworkError("网络异常", undefined, "", "");
  const saving = vi.spyOn(QuestionSheetAgent, "saveQuestionSheet");
  // The service stores the sheet, but the caller sees a network error, as when just the reply is
  // lost. Reading the visit then fails once as well, so the bloc can't learn from it that the
  // sheet arrived.
  saving.mockImplementationOnce((sheet) => save(sheet).then(() => Promise.reject(lost)));
  const reading = vi.spyOn(OutpatientAgent, "getOutpatientInvoiceDetail").mockRejectedValueOnce(lost);
  const told = vi.spyOn(Toast, "show").mockResolvedValue(true);
  answer("容易疲乏", "没有");
  answer("手脚发凉", "没有");
  bloc.requestSaveConfirm();
  await vi.waitFor(() => expect(reading).toHaveBeenCalledOnce());
  expect(bloc.hasUnsavedWork).toBe(true);
  expect(pop).not.toHaveBeenCalled();

  // Changed after the first attempt, so the second must store 经常 and not the 没有 that was sent
  // before.
  answer("手脚发凉", "经常");
  await vi.waitFor(() => expect(told).toHaveBeenCalledOnce());
  bloc.requestSaveConfirm();
  await vi.waitFor(() => expect(pop).toHaveBeenCalledWith(visit));
  const { questionSheets = [] } = await OutpatientAgent.getOutpatientInvoiceDetail(visit.id!);
  expect(questionSheets).toEqual(visit.questionSheets);
  const { formData } = await QuestionSheetAgent.getQuestionSheet(questionSheets.at(-1)!.id!);
  expect(formData!.map(({ value }) => value)).toEqual(["没有", "经常"]);
  await QuestionSheetAgent.deleteQuestionSheet(questionSheets.at(-1)!.id!);
});

test("options may be numbered, and questions share a key", () => {
  const options = [{ label: "无", value: 0 }];
  const fields = ["牙痛", "头痛", "腹痛"].map((label) => ({ key: "pain", label, type: RadioGroup, options }));
  const stored = [
    { key: "pain", label: "腹痛", value: 0 },
    { key: "pain", label: "牙痛", value: 1 },
  ];
  const questions = withAnswers(fields, stored);
  // 牙痛 and 腹痛 get their answers by key and label together, whatever the stored order, and 头痛 gets
  // none through the shared key. The 1 is kept although the form doesn't offer it, and the 0
  // counts as an answer although it is falsy.
  expect(questions.map(({ value }) => value)).toEqual([1, undefined, 0]);
  expect(new Set(questions.map(({ id }) => id)).size).toBe(3);
  expect(answersOf(questions)).toHaveLength(2);
});

test("choices are found by value or label, and those that the form has lost can still be seen", () => {
  const options = ["无", "头晕"].map((label, value) => ({ label, value }));
  const form = [{ key: "symptoms", label: "症状", type: QuestionSheetFieldsType.CheckboxGroup, options }];
  // The options are numbered by index, 无 as 0 and 头晕 as 1. So 头晕 is found by its label and becomes
  // 1, "0" matches 0 as text, and 胸闷 matches neither, so it stays and is added to the options.
  const [question] = withAnswers(form, [{ key: "symptoms", label: "症状", value: ["头晕", "0", "胸闷"] }]);
  expect(question).toMatchObject({ value: [1, 0, "胸闷"], options: [...options, { label: "胸闷", value: "胸闷" }] });
});

test("one that was filled in before the visit was stored leaves the visit when it is deleted", async () => {
  const { id } = await QuestionSheetAgent.saveQuestionSheet({
    form: { id: "questionnaire-constitution" },
    formData: [],
  });
  // The sheet was saved without naming a visit, so this list is what ties the two together.
  const stored = await OutpatientAgent.updateOutpatientInvoice(Object.assign(visit, { questionSheets: [{ id }] }));
  expect(stored.questionSheets).toHaveLength(1);
  await QuestionSheetAgent.deleteQuestionSheet(id!);
  expect((await OutpatientAgent.getOutpatientInvoiceDetail(visit.id!)).questionSheets).toEqual([]);
});

test("leaving asks once something was answered", async () => {
  const { bloc, answer } = await open({ id: "questionnaire-constitution" });
  vi.mocked(showQueryDialog).mockResolvedValue(DialogIndex.negative);
  answer("容易疲乏", "没有");
  bloc.requestBackPage();
  await vi.waitFor(() => expect(showQueryDialog).toHaveBeenCalledOnce());
  expect(pop).not.toHaveBeenCalled();
  vi.mocked(showQueryDialog).mockResolvedValue(DialogIndex.positive);
  bloc.requestBackPage();
  // Leaving pops without a value, unlike saving and deleting, so the caller can tell that nothing
  // was stored.
  await vi.waitFor(() => expect(pop).toHaveBeenCalledWith());
});
