import { errorSummary } from "@/base-business/error-text";
import { clinicSharedPreferences } from "@/base-business/preferences";
import { DialogIndex, showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { FullTimePicker } from "@/base-ui/pickers/full-time-picker";
import { Toast } from "@/base-ui/toast/toast";
import { actionEvent } from "@/bloc/bloc";
import { KIVError } from "@/common-base-module/errors";
import { UUIDGen } from "@/common-base-module/uuid";
import { userCenter } from "@/user-center/user-center";
import { PatientOrderDataAgent } from "../data/patient-order-data-agent";
import { HomeCareAddressInputPage } from "../effects/home-care-address-input-page";
import { SearchExecutorDialog } from "../effects/search-executor-dialog";
import { chosenItems, copyChoice } from "../execute-sheet/execute-choice";
import { PatientOrderExecuteProductDialog } from "../execute-sheet/patient-order-execute-product-dialog";
import { undoExecution } from "../records/undo-execution";
import { EffectBloc, EXECUTE_EFFECT_SWITCH_STATUS } from "./effect-bloc";
import * as events from "./form-events";
import {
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
export class PatientOrderExecutePageBloc extends EffectBloc {
  private readonly localDraftId = UUIDGen.generate();
  /** The service may have got further than its answer. */
  private hasFailed = false;

  constructor(options: ExecuteFormOptions) {
    super(options);
    const { mode, executeDetailInfo: record, patient } = options;
    const fields = mode === PatientOrderExecutePageMode.modify && record ? fieldsOf(record) : newFields(options);
    const { innerState: state } = this;
    Object.assign(state, fields);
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
      const [[template], siteOptions] = await Promise.all([
        PatientOrderDataAgent.getExecuteEffectTemplate(),
        PatientOrderDataAgent.getExecuteEffectTreatmentStaticOptions(),
      ]);
      this.siteOptions = siteOptions;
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
    const choice = await PatientOrderExecuteProductDialog.show(copyChoice(this.innerState.executeProductMap));
    if (choice) this.changed({ executeProductMap: choice });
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

  @actionEvent(events._EventSubmitEffectInfo)
  protected _mapEventSubmitEffectInfo(): Promise<void> {
    const { innerState: state, localDraftId } = this;
    const items = chosenItems(state.executeProductMap);
    const executorIds = state.executors.map(({ id = "" }) => id);
    return this.send("执行", () =>
      PatientOrderDataAgent.chargeBatchExecute({ items, executorIds, localDraftId, ...effectOf(state) }),
    );
  }

  @actionEvent(events._EventSaveEffect)
  protected _mapEventSaveEffect(): Promise<void> {
    const { id = "" } = this.options.executeDetailInfo ?? {};
    return this.send("保存", () => PatientOrderDataAgent.changeExecuteEffect(id, effectOf(this.innerState)));
  }

  /** After a failure the form stays as it is, for another try. */
  private async send(deed: string, request: () => Promise<boolean | KIVError>): Promise<void> {
    const missing = missingOf(this.innerState);
    if (missing) return void Toast.show(missing, { warning: true });
    const done = await this.slowStep.run("正在保存", request);
    if (done === undefined) return;
    // an answer that says nothing is a success, too
    if (done instanceof KIVError) {
      this.hasFailed = true;
      return void Toast.show(errorSummary(done), { warning: true });
    }
    KIVNavigator.pop();
    void Toast.show(`${deed}成功`, { success: true });
  }

  @actionEvent(events._EventUndoEffectInfo)
  protected async _mapEventUndoEffectInfo(): Promise<void> {
    const { executeDetailInfo: record } = this.options;
    if (record && (await undoExecution(record, this.slowStep))) KIVNavigator.pop();
  }

  override get hasUnsavedWork(): boolean {
    return this.innerState.hasChange;
  }

  @actionEvent(events._EventBack)
  protected async _mapEventBack(): Promise<void> {
    if (this.slowStep.isRunning) return;
    if (this.hasUnsavedWork) {
      const answer = await showQueryDialog("放弃填写？", "填写的内容还没有保存", "放弃");
      if (answer !== DialogIndex.positive) return;
    }
    KIVNavigator.pop();
    // or the sheet would offer what was executed after all
    if (this.hasFailed) PatientOrderDataAgent.patientOrderExecuteInvoicePublisher.next();
  }
}

/** Most nurses write down what they have done themselves, and in the same way as last time. */
function newFields({ executeProductMap = new Map() }: ExecuteFormOptions): Partial<State> {
  const { employee } = userCenter;
  return {
    executeProductMap,
    executors: employee ? [{ id: employee.id, name: employee.name }] : [],
    effectStatus: !!clinicSharedPreferences.getObject(EXECUTE_EFFECT_SWITCH_STATUS)?.status,
    executeEffectGroups: [newEffectGroup()],
  };
}
