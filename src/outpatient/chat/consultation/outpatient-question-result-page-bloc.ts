/*
 * Loads one questionnaire as soon as it is created and turns it into question and answer pairs for
 * display. Each load first emits an empty loading state, then a second one with either the result
 * or the error.
 */
import { BaseLoadingState } from "@/bloc/base-loading-state";
import { actionEvent, Bloc, BlocEvent } from "@/bloc/bloc";
import { FormUtils, type QAItem } from "@/data/forms/form-utils";
import type { ConsultationQuestion } from "@/outpatient/data/online/online-consultation";
import { OutpatientAgent } from "@/outpatient/data/outpatient-agent";

export class State extends BaseLoadingState {
  override loading = true;
  questionForm: ConsultationQuestion | undefined;
  hasFill = false;
  qaLists: QAItem[] = [];
}

class _EventInit extends BlocEvent {}

/** One questionnaire with the patient's answers. */
export class OutpatientQuestionResultPageBloc extends Bloc<State> {
  constructor(
    private readonly formId: string,
    private readonly hasComplete: boolean,
  ) {
    super();
    void this.requestLoad();
  }

  override initialState(): State {
    return new State();
  }

  requestLoad(): Promise<void> {
    return this.dispatch(new _EventInit());
  }

  /**
   * The first yield clears an earlier result or error while loading. The second state is a new
   * object, as the first has already been handed out.
   */
  @actionEvent(_EventInit)
  protected async *_mapEventInit(): AsyncGenerator<State> {
    yield new State();
    const state = new State();
    try {
      const form = await OutpatientAgent.getConsultationQuestion(this.formId);
      // Either sign is enough: opened with `hasComplete` false, a form that now carries values
      // still counts as filled.
      state.questionForm = form;
      // the patient may have answered since the page was opened
      state.hasFill = this.hasComplete || !!form?.formDataDetail?.values;
      state.qaLists = FormUtils.extractQAList(form?.formDetail, form?.formDataDetail) ?? [];
      // Reached once the answers are extracted too, so a failure there also ends as a loading
      // error.
      state.stopLoading();
    } catch (error) {
      state.setLoadingError(error);
    }
    yield state;
  }
}
