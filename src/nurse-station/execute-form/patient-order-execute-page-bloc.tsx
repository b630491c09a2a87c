/*
 * Keeps the state of the form in which an execution is recorded or a stored one is corrected, and
 * sends it to the service. The page calls a request method, which dispatches an event; its handler
 * typically opens a dialog or picker and hands the answer to `changed`, or submits through `send`.
 * Submitting compares the current records with those read by `_mapEventInit`, so that a
 * colleague's execution and a try whose reply was lost can be told apart.
 */
import { errorSummary } from "@/base-business/error-text";
import { clinicSharedPreferences } from "@/base-business/preferences";
import { DialogIndex, showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import { closePageOf } from "@/base-ui/navigator/close-page-of";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { FullTimePicker } from "@/base-ui/pickers/full-time-picker";
import { Toast } from "@/base-ui/toast/toast";
import { actionEvent } from "@/bloc/bloc";
import { KIVError } from "@/common-base-module/errors";
import { isRefused } from "@/net/refusal";
import { userCenter } from "@/user-center/user-center";
import type { ExecuteRecordItem } from "../data/execute-records";
import { PatientOrderDataAgent } from "../data/patient-order-data-agent";
import { HomeCareAddressInputPage } from "../effects/home-care-address-input-page";
import { SearchExecutorDialog } from "../effects/search-executor-dialog";
import { chosenItems, copyChoice, type ExecuteProductMap, followProgress } from "../execute-sheet/execute-choice";
import { PatientOrderExecuteProductDialog } from "../execute-sheet/patient-order-execute-product-dialog";
import { type ExecutionDeed, executedLines, executorsText, recordsDeed, recordsSome } from "../records/executed-items";
import { undoExecution } from "../records/undo-execution";
import { EXECUTE_EFFECT_SWITCH_STATUS, ExecuteEffectBloc } from "./execute-effect-bloc";
import * as events from "./form-events";
import {
  changedEffect,
  type ExecuteFormOptions,
  effectOf,
  fieldsOf,
  isFilled,
  missingOf,
  newEffectGroup,
  PatientOrderExecutePageMode,
  type State,
} from "./form-state";

/** The form in which a nurse says what was executed, by whom and where. */
export class PatientOrderExecutePageBloc extends ExecuteEffectBloc {
  /** whether a request has failed, which may have worked although its reply was lost */
  private hasFailed = false;
  /**
   * The ids of earlier executions, to recognise a new one if its reply is lost. Undefined if the employee may not see
   * them.
   */
  private earlierRecords: Set<string | undefined> | undefined;
  /** What was sent last. The effect is kept as text, because groups are changed in place. */
  private sent: { deed: ExecutionDeed; effect: string } | undefined;

  /**
   * Modify mode without a record falls through to the fields of a new execution. The fields are
   * copied into the state before the reload is requested, because its handler looks at the groups
   * to place the template.
   */
  constructor(options: ExecuteFormOptions) {
    super(options);
    const { mode, executeDetailInfo: record, patient } = options;
    const fields = mode === PatientOrderExecutePageMode.modify && record ? fieldsOf(record) : newFields(options);
    const { innerState: state } = this;
    Object.assign(state, fields);
    // `||=` also replaces an empty address, so a record stored without one is offered the
    // patient's address.
    state.homeCareAddress ||= patient?.address?.addressDisplay ?? "";
    state.showPatientVisibleSwitch = !!patient?.id;
    state.startLoading();
    void this.requestReload();
  }

  requestReload(): Promise<void> {
    return this.dispatch(new events._EventInit());
  }
  requestChangeExecutor(): Promise<void> {
    return this.dispatch(new events._EventChangeExecutor());
  }
  requestChangeExecuteProduct(): Promise<void> {
    return this.dispatch(new events._EventChangeExecuteProduct());
  }
  requestChangeNeedHomeCareEffectStatus(): Promise<void> {
    return this.dispatch(new events._EventChangeNeedHomeCareEffectStatus());
  }
  requestModifyHomeCareAddress(): Promise<void> {
    return this.dispatch(new events._EventModifyHomeCareAddress());
  }
  requestModifyHomeCareStartTime(): Promise<void> {
    return this.dispatch(new events._EventModifyHomeCareStartTime());
  }
  requestModifyHomeCareEndTime(): Promise<void> {
    return this.dispatch(new events._EventModifyHomeCareEndTime());
  }
  requestSubmitEffectInfo(): Promise<void> {
    return this.dispatch(new events._EventSubmitEffectInfo());
  }
  requestSaveEffect(): Promise<void> {
    return this.dispatch(new events._EventSaveEffect());
  }
  requestUndoEffectInfo(): Promise<void> {
    return this.dispatch(new events._EventUndoEffectInfo());
  }
  requestBack(): Promise<void> {
    return this.dispatch(new events._EventBack());
  }

  @actionEvent(events._EventInit)
  protected async _mapEventInit(): Promise<void> {
    const { innerState: state } = this;
    state.startLoading();
    this.update();
    try {
      // The three reads run together, and one failure is enough to show the loading error. A
      // refused record list is the exception: `unlessRefused` turns it into undefined, so an
      // employee without that right can still use the form.
      const [[template], siteOptions, records] = await Promise.all([
        PatientOrderDataAgent.getExecuteEffectTemplate(),
        PatientOrderDataAgent.getExecuteEffectTreatmentStaticOptions(),
        state.shouldChange ? this.readRecords().catch(unlessRefused) : undefined,
      ]);
      this.siteOptions = siteOptions;
      // Undefined stays undefined, while an empty list becomes an empty set. With an empty set any
      // record found later counts as new; with undefined the comparisons are skipped.
      this.earlierRecords = records && new Set(records.map(({ id }) => id));
      // The template goes to the first group if that is unfilled and has none yet, so a reload
      // does not overwrite what the nurse has entered.
      const [first] = state.executeEffectGroups;
      if (template && first && !isFilled(first)) first.templateDetail ??= template;
      state.stopLoading();
    } catch (error) {
      state.setLoadingError(error);
    }
    this.update();
  }

  // ------------------------------------------------------------ who, and what

  @actionEvent(events._EventChangeExecutor)
  protected async _mapEventChangeExecutor(): Promise<void> {
    const executors = await SearchExecutorDialog.show({ employees: this.innerState.executors });
    if (executors) this.changed({ executors });
  }

  @actionEvent(events._EventChangeExecuteProduct)
  protected async _mapEventChangeExecuteProduct(): Promise<void> {
    const current = await this.currentChoice();
    const choice = this.slowStep.isAwaited && (await PatientOrderExecuteProductDialog.show(current));
    if (choice) this.changed({ executeProductMap: choice });
  }

  /** A copy of the choice, with what colleagues have carried out meanwhile. */
  private async currentChoice(): Promise<ExecuteProductMap> {
    // Working on a copy keeps the form's own choice untouched until a caller passes the result to
    // `changed`. If the sheet can't be read, the copy is returned with the progress known so far.
    const choice = copyChoice(this.innerState.executeProductMap);
    const read = () => PatientOrderDataAgent.getPatientOrderDetailInfo(this.options.detailDataId);
    const sheet = await this.slowStep.run("正在加载", read).catchIgnore();
    if (sheet) followProgress(choice, sheet);
    return choice;
  }

  // ------------------------------------------------------------ at the patient's home

  @actionEvent(events._EventChangeNeedHomeCareEffectStatus)
  protected _mapEventChangeNeedHomeCareEffectStatus(): void {
    this.changed({ needHomeCare: !this.innerState.needHomeCare });
  }

  @actionEvent(events._EventModifyHomeCareAddress)
  protected async _mapEventModifyHomeCareAddress(): Promise<void> {
    const page = <HomeCareAddressInputPage content={this.innerState.homeCareAddress} />;
    const homeCareAddress = await KIVNavigator.navigateToPage<string>(page);
    if (homeCareAddress) this.changed({ homeCareAddress });
  }

  @actionEvent(events._EventModifyHomeCareStartTime)
  protected async _mapEventModifyHomeCareStartTime(): Promise<void> {
    const { homeCareStartTime: start, homeCareEndTime: end } = this.innerState;
    // The current end limits the start, and the picker for the end gets the start as its lower
    // limit, which keeps the period from being turned round.
    const homeCareStartTime = await FullTimePicker.show(start, { maxDate: end });
    if (homeCareStartTime) this.changed({ homeCareStartTime });
  }

  @actionEvent(events._EventModifyHomeCareEndTime)
  protected async _mapEventModifyHomeCareEndTime(): Promise<void> {
    const { homeCareStartTime: start, homeCareEndTime: end } = this.innerState;
    const homeCareEndTime = await FullTimePicker.show(end, { minDate: start });
    if (homeCareEndTime) this.changed({ homeCareEndTime });
  }

  // ------------------------------------------------------------ the end

  private async readRecords(): Promise<ExecuteRecordItem[]> {
    return (await PatientOrderDataAgent.getExecuteRecordList(this.options.detailDataId))?.executeRecords ?? [];
  }

  /** Sends the execution. If an earlier try has arrived although its reply was lost, only the texts are sent again. */
  @actionEvent(events._EventSubmitEffectInfo)
  protected _mapEventSubmitEffectInfo(): Promise<void> {
    const { innerState: state } = this;
    const deed = { items: chosenItems(state.executeProductMap), executorIds: state.executors.map(({ id = "" }) => id) };
    const effect = effectOf(state);
    const write = async () => {
      // Noted before the request goes out, since after a lost reply this is the one trace of what
      // the service may have received.
      this.sent = { deed, effect: JSON.stringify(effect) };
      await accepted(PatientOrderDataAgent.chargeBatchExecute({ ...deed, ...effect }));
      return "执行成功";
    };
    const lookUp = async () => {
      // `sent` was set by an earlier `write`, so the look-up needs one. Answering undefined means
      // that no record of that try was found.
      const sent = this.sent!;
      const record = (await this.readRecords()).find((one) => this.isOwnTry(one));
      if (!record) return undefined;
      // The record holds the texts of the earlier try. If they have been edited since, they are
      // written to that record; if not, triggering the publisher is enough to have the sheet
      // loaded again.
      if (JSON.stringify(effect) !== sent.effect)
        await accepted(PatientOrderDataAgent.changeExecuteEffect(record.id ?? "", effect));
      else PatientOrderDataAgent.patientOrderExecuteInvoicePublisher.next();
      // Suppose two sessions of an item were sent, the reply was lost, and the nurse then chose
      // three. The record with two is found and the third session is not added; the differing
      // deeds select the message that asks to undo that record first.
      const isSame = JSON.stringify(deed) === JSON.stringify(sent.deed);
      return isSame ? "执行成功" : "上次提交已执行成功，如需更改请先撤销该执行记录";
    };
    return this.send(async () =>
      (await this.isStillDue(deed)) ? this.slowStep.once("正在保存", write, lookUp) : undefined,
    );
  }

  /** Whether the record may come from what this form has sent. */
  private isOwnTry(record: ExecuteRecordItem): boolean {
    // With earlier ids a and b, a record c that matches the sent deed counts as this form's own,
    // while b does not, even if its items are the same.
    const { earlierRecords, sent } = this;
    return !!earlierRecords && !earlierRecords.has(record.id) && !!sent && recordsDeed(record, sent.deed);
  }

  /** Asks if a colleague has carried out one of the items since the form was opened. */
  private async isStillDue({ items }: ExecutionDeed): Promise<boolean> {
    const { earlierRecords } = this;
    if (!earlierRecords) return true;
    // A failed read becomes an empty list and doesn't block the submission. Undefined from `run`
    // is different: the answer is then false and nothing is sent.
    const records = await this.slowStep.run("正在保存", () => this.readRecords().catch(() => []));
    // an earlier try has arrived after all
    if (this.slowStep.isUnsure && records?.some((one) => this.isOwnTry(one))) return true;
    const ids = items.map(({ chargeFormItemId }) => chargeFormItemId);
    const others = records?.filter((one) => !earlierRecords.has(one.id) && recordsSome(one, ids));
    if (!others?.length) return !!records;
    const [latest] = others;
    const done = executedLines(latest!).map(({ name, count }) => name + count);
    const question = `${executorsText(latest!) || "同事"}刚执行了${done.join("、")}`;
    const executeProductMap = await this.currentChoice();
    // If nothing is left to execute, the form takes over the refreshed choice and sending stops.
    // Otherwise the nurse decides, and an answer other than the confirming one stops it too.
    if (chosenItems(executeProductMap).length === 0) {
      this.changed({ executeProductMap });
      void Toast.show(`${question}，已没有剩余次数`, { warning: true });
      return false;
    }
    return (await showQueryDialog(question, "仍要再执行一次吗？", "再次执行")) === DialogIndex.positive;
  }

  @actionEvent(events._EventSaveEffect)
  protected _mapEventSaveEffect(): Promise<void> {
    const opened = this.options.executeDetailInfo!;
    return this.send(() =>
      this.slowStep.run("正在保存", async () => {
        // The record is read again because it may have been edited since it was opened.
        // `changedEffect` receives the form, the record as opened and the record as stored; the
        // opened one stands in if the id is not found.
        const stored = (await this.readRecords()).find(({ id }) => id === opened.id);
        const effect = changedEffect(this.innerState, opened, stored ?? opened);
        await accepted(PatientOrderDataAgent.changeExecuteEffect(opened.id ?? "", effect));
        return "保存成功";
      }),
    );
  }

  /** `step` answers with a text for the nurse. After a failure, the form stays open for another try. */
  private async send(step: () => Promise<string | undefined>): Promise<void> {
    // Nothing is sent while a required field is missing. An undefined answer from `step` also
    // leaves the form open, without a message from here.
    const missing = missingOf(this.innerState);
    if (missing) return void Toast.show(missing, { warning: true });
    try {
      const success = await step();
      if (!success) return;
      closePageOf(this);
      void Toast.show(success, { success: true });
    } catch (error) {
      this.hasFailed = true;
      // A refusal may mean that the counts on the form are out of date, so the choice is refreshed
      // before the message is shown.
      if (isRefused(error) && this.innerState.shouldChange)
        this.changed({ executeProductMap: await this.currentChoice() });
      void Toast.show(errorSummary(error), { warning: true });
    }
  }

  @actionEvent(events._EventUndoEffectInfo)
  protected async _mapEventUndoEffectInfo(): Promise<void> {
    const { executeDetailInfo: record } = this.options;
    if (record && (await undoExecution(record, this.slowStep))) closePageOf(this);
  }

  override get hasUnsavedWork(): boolean {
    return this.innerState.hasChange;
  }

  @actionEvent(events._EventBack)
  protected async _mapEventBack(): Promise<void> {
    // Going back is ignored while a request runs, so the form is still there to receive its
    // result.
    if (this.slowStep.isRunning) return;
    if (this.hasUnsavedWork) {
      const answer = await showQueryDialog("放弃填写？", "填写的内容还没有保存", "放弃");
      if (answer !== DialogIndex.positive) return;
    }
    closePageOf(this);
    // a failed request may have worked after all, so load the sheet again
    if (this.hasFailed) PatientOrderDataAgent.patientOrderExecuteInvoicePublisher.next();
  }
}

function unlessRefused(error: unknown): undefined {
  // A refusal ends here as undefined, which leaves `earlierRecords` unset in `_mapEventInit`;
  // other errors are thrown on.
  if (!isRefused(error)) throw error;
}

/** Waits for a reply. An empty one means success too. */
async function accepted(request: Promise<boolean | KIVError>): Promise<void> {
  // The call can resolve with an error instead of rejecting. Throwing it brings both kinds of
  // failure to the same `catch` in `send`.
  const answer = await request;
  if (answer instanceof KIVError) throw answer;
}

/** The initial fields. The executor is the current employee, and the switches are as last time. */
function newFields({ executeProductMap = new Map() }: ExecuteFormOptions): Partial<State> {
  // Without a current employee the list of executors starts empty. One blank group is created at
  // once, and `_mapEventInit` later gives it the template.
  const { employee } = userCenter;
  return {
    executeProductMap,
    executors: employee ? [{ id: employee.id, name: employee.name }] : [],
    effectStatus: !!clinicSharedPreferences.getObject(EXECUTE_EFFECT_SWITCH_STATUS)?.status,
    executeEffectGroups: [newEffectGroup()],
  };
}
