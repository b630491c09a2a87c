import { errorSummary } from "@/base-business/error-text";
import { DialogIndex, showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import { closePageOf } from "@/base-ui/navigator/close-page-of";
import { SureRequest } from "@/base-ui/toast/sure-request";
import { Toast } from "@/base-ui/toast/toast";
import { BaseLoadingState } from "@/bloc/base-loading-state";
import { actionEvent, BlocEvent } from "@/bloc/bloc";
import { WorkingStateBloc } from "@/bloc/working-state-bloc";
import { removed } from "@/net/refusal";
import { userCenter } from "@/user-center/user-center";
import type { OutpatientInvoiceDetail } from "../data/consultation-sheet";
import { OutpatientAgent } from "../data/outpatient-agent";
import { QuestionSheetAgent } from "../data/question-sheet/question-sheet-agent";
import type {
  AddQuestionnaireSheet,
  AddQuestionnaireSheetField,
  BegunAnswers,
  CheckQuestionSheet,
  SubmitQuestionnaireSheet,
  SubmitQuestionnaireSheetFormData,
} from "../data/question-sheet/question-sheet-records";
import {
  answersOf,
  answersOnTopOf,
  countQuestions,
  hasSameAnswers,
  isAnswered,
  missingAnswer,
  withAnswers,
} from "./question-answers";

const statusOfNew = 1;

export interface QuestionSheetOptions {
  /** id of the questionnaire, to fill in a new one */
  id?: string | undefined;
  /** id of one that is already filled in */
  sheetId?: string | undefined;
  /** The visit. Its list of question sheets is kept up to date. */
  outpatientSheetDetail: OutpatientInvoiceDetail;
  /** what was written there when the application ended; the page takes its own answers out */
  begunAnswers?: BegunAnswers | undefined;
  /** Whether it is only read. */
  viewOnly?: boolean | undefined;
}

export class State extends BaseLoadingState {
  isEdit = false;
  isModified = false;
  form: AddQuestionnaireSheet | undefined;
  /** the stored version */
  sheetDetail: CheckQuestionSheet | undefined;
  /** the questions with their current answers */
  questionList: readonly AddQuestionnaireSheetField[] = [];

  get questions(): { asked: number; answered: number } {
    return countQuestions(this.questionList);
  }

  /** the answers that need the doctor's attention */
  get abnormalList(): SubmitQuestionnaireSheetFormData[] {
    return this.sheetDetail?.formData?.filter(({ unusualValues }) => unusualValues?.length) ?? [];
  }

  clone(): State {
    return Object.assign(new State(), this);
  }
}

class _EventInit extends BlocEvent {}
class _EventModifyQuestion extends BlocEvent {
  constructor(readonly question: AddQuestionnaireSheetField) {
    super();
  }
}
class _EventDeleteQuestionSheet extends BlocEvent {}
class _EventSaveConfirm extends BlocEvent {}
class _EventChangeSheetEdit extends BlocEvent {}
class _EventBackPage extends BlocEvent {}

/** One questionnaire of a visit: read, filled in, or deleted. */
export class OutpatientQuestionSheetDetailPageBloc extends WorkingStateBloc<State> {
  protected readonly innerState = new State();
  private readonly request = new SureRequest(this);
  /** the answers as they were last sent */
  private sentAnswers: readonly SubmitQuestionnaireSheetFormData[] | undefined;

  constructor(private readonly options: QuestionSheetOptions) {
    super();
    this.requestLoad();
  }

  get isCrate(): boolean {
    return !this.options.sheetId;
  }

  requestLoad(): void {
    void this.dispatch(new _EventInit());
  }
  requestModifyQuestion(question: AddQuestionnaireSheetField): void {
    void this.dispatch(new _EventModifyQuestion(question));
  }
  requestDeleteQuestionSheet(): void {
    void this.dispatch(new _EventDeleteQuestionSheet());
  }
  requestSaveConfirm(): void {
    void this.dispatch(new _EventSaveConfirm());
  }
  requestChangeSheetEdit(): void {
    void this.dispatch(new _EventChangeSheetEdit());
  }
  requestBackPage(): void {
    void this.dispatch(new _EventBackPage());
  }

  @actionEvent(_EventInit)
  protected async _mapEventInit(): Promise<void> {
    const { innerState: state } = this;
    const { id = "", sheetId } = this.options;
    state.startLoading();
    this.update();
    try {
      const sheet = sheetId ? await QuestionSheetAgent.getQuestionSheet(sheetId) : undefined;
      const formId = sheet?.formId ?? sheet?.form?.id ?? id;
      // answers remain readable after the clinic has deleted the questionnaire
      const form = sheet && { ...(await QuestionSheetAgent.getForm(formId).catchIgnore()), ...sheet.form };
      state.form = form ?? (await QuestionSheetAgent.getForm(formId));
      state.sheetDetail = sheet;
      const begun = this.takeBegun();
      state.questionList = withAnswers(state.form.fields ?? [], begun ?? sheet?.formData);
      state.isModified = !!begun;
      state.isEdit = !sheet || !!begun;
      state.stopLoading();
    } catch (error) {
      state.setLoadingError(error);
    }
    this.update();
  }

  private takeBegun(): SubmitQuestionnaireSheetFormData[] | undefined {
    const { begunAnswers = {}, id = "", sheetId = id, viewOnly } = this.options;
    const begun = viewOnly ? undefined : begunAnswers[sheetId];
    if (begun) delete begunAnswers[sheetId];
    return begun;
  }

  override get written(): BegunAnswers | undefined {
    const { id = "", sheetId = id } = this.options;
    const { isModified, questionList } = this.innerState;
    return isModified ? { [sheetId]: answersOf(questionList) } : undefined;
  }

  @actionEvent(_EventModifyQuestion)
  protected async _mapEventModifyQuestion({ question }: _EventModifyQuestion): Promise<void> {
    const { innerState: state } = this;
    state.questionList = state.questionList.map((one) => (one.id === question.id ? question : one));
    state.isModified = true;
    this.update();
  }

  @actionEvent(_EventChangeSheetEdit)
  protected async _mapEventChangeSheetEdit(): Promise<void> {
    this.innerState.isEdit = true;
    this.update();
  }

  @actionEvent(_EventDeleteQuestionSheet)
  protected async _mapEventDeleteQuestionSheet(): Promise<void> {
    const { sheetId, outpatientSheetDetail: sheet } = this.options;
    if (!sheetId) return;
    const answer = await showQueryDialog("", "删除后不能恢复，是否确定删除当前问诊单？");
    if (answer !== DialogIndex.positive) return;
    const remove = () =>
      removed(
        () => QuestionSheetAgent.deleteQuestionSheet(sheetId),
        () => QuestionSheetAgent.getQuestionSheet(sheetId),
      );
    const isDeleted = await this.attempt(() => this.request.complete("正在删除", remove));
    if (!isDeleted) return;
    // don't wait for the toast: if the user goes back meanwhile, `pop` would close the visit's page
    void Toast.show("删除成功", { success: true });
    sheet.questionSheets = (sheet.questionSheets ?? []).filter(({ id }) => id !== sheetId);
    closePageOf(this, sheet);
  }

  @actionEvent(_EventSaveConfirm)
  protected async _mapEventSaveConfirm(): Promise<void> {
    const missing = missingAnswer(this.innerState.questionList);
    if (missing) {
      void Toast.show(`请填写“${missing.label}”`, { warning: true });
      return;
    }
    if (!(await this.attempt(() => this.takeNews()))) return;
    const { form, questionList, sheetDetail } = this.innerState;
    const { outpatientSheetDetail: sheet } = this.options;
    const id = this.options.sheetId ?? sheetDetail?.id;
    const { fields, ...header } = form!;
    const { chainId, clinicId, formDataId, status } = sheetDetail ?? { ...userCenter.clinic, status: statusOfNew };
    const filledIn = { id, patientId: sheet.patient?.id, chainId, clinicId, outpatientSheetId: sheet.id, formDataId };
    const formData = answersOf(questionList);
    const saved = await this.attempt(() => this.store({ ...filledIn, form: header, formData, status }));
    if (!saved) return;
    const others = (sheet.questionSheets ?? []).filter((one) => one.id !== saved.id);
    const entry = { id: saved.id!, name: header.name ?? "" };
    const place = (sheet.questionSheets ?? []).findIndex((one) => one.id === saved.id);
    sheet.questionSheets = others.toSpliced(place < 0 ? others.length : place, 0, entry);
    closePageOf(this, sheet);
  }

  /** Puts the answers upon what others have stored meanwhile. False if the user doesn't go on. */
  private async takeNews(): Promise<boolean> {
    const { innerState: state } = this;
    const { id, formData: opened } = state.sheetDetail ?? {};
    if (!id) return true;
    const sheetDetail = await this.request.run("正在核对", () => QuestionSheetAgent.getQuestionSheet(id));
    if (!sheetDetail) return false;
    const { formData: stored } = sheetDetail;
    // an earlier try may have arrived although its reply was lost
    if (hasSameAnswers(stored, opened) || hasSameAnswers(stored, this.sentAnswers)) return true;
    const fields = state.form?.fields ?? [];
    const [theirs, former] = [stored, opened].map((answers) => answersOf(withAnswers(fields, answers)));
    const { answers, contested } = answersOnTopOf(theirs!, answersOf(state.questionList), former!);
    if (contested.length > 0 && !(await mayReplace(withAnswers(fields, contested)))) return false;
    Object.assign(state, { sheetDetail, questionList: withAnswers(fields, answers) });
    this.update();
    return true;
  }

  override get hasUnsavedWork(): boolean {
    return this.innerState.isModified;
  }

  @actionEvent(_EventBackPage)
  protected async _mapEventBackPage(): Promise<void> {
    if (this.hasUnsavedWork) {
      const answer = await showQueryDialog("", "返回上一步，已填写的内容将清空");
      if (answer !== DialogIndex.positive) return;
    }
    closePageOf(this);
  }

  /** Stores the answers. A new questionnaire is added to the visit only once, even if a reply is lost. */
  private async store(filledIn: SubmitQuestionnaireSheet): Promise<CheckQuestionSheet | undefined> {
    const message = "正在保存";
    const write = () => {
      this.sentAnswers = filledIn.formData;
      return QuestionSheetAgent.saveQuestionSheet(filledIn);
    };
    if (filledIn.id) return this.request.run(message, write);
    const stored = await this.request.once(message, write, () => this.findEarlierTry(filledIn));
    if (!stored || hasSameAnswers(this.sentAnswers, filledIn.formData)) return stored;
    // an earlier try has arrived after all, so update it with the current answers
    this.innerState.sheetDetail = stored;
    const { id, formDataId } = stored;
    return this.store({ ...filledIn, id, formDataId });
  }

  /**
   * Looks for the questionnaire on the visit, in case an earlier try has arrived. A visit that the service doesn't know
   * can't have it.
   */
  private async findEarlierTry(sent: SubmitQuestionnaireSheet): Promise<CheckQuestionSheet | undefined> {
    if (!sent.outpatientSheetId) return undefined;
    const known = this.options.outpatientSheetDetail.questionSheets ?? [];
    const { questionSheets = [] } = await OutpatientAgent.getOutpatientInvoiceDetail(sent.outpatientSheetId);
    for (const { id, name } of questionSheets) {
      if (!id || name !== sent.form?.name || known.some((one) => one.id === id)) continue;
      const sheet = await QuestionSheetAgent.getQuestionSheet(id);
      if (hasSameAnswers(sheet.formData, this.sentAnswers)) return sheet;
    }
    return undefined;
  }

  /** Runs a step. If it fails, shows the reason and answers undefined. */
  private async attempt<T>(step: () => Promise<T>): Promise<T | undefined> {
    try {
      return await step();
    } catch (error) {
      void Toast.show(errorSummary(error), { warning: true });
      return undefined;
    }
  }
}

/** Shows what others have chosen meanwhile, before the user's own choices replace it. */
async function mayReplace(theirs: readonly AddQuestionnaireSheetField[]): Promise<boolean> {
  const texts = theirs.filter(isAnswered).map(({ label, value, options = [] }) => {
    const chosen = [value].flat().map((one) => options.find((option) => option.value === one)?.label ?? one);
    return `${label}：${chosen.join("、")}`;
  });
  return (await showQueryDialog("已在别处填写", texts.join("\n"), "改为我的答案")) === DialogIndex.positive;
}
