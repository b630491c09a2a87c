import { catchError, defer, from, map, of, Subject, switchMap } from "rxjs";
import { errorSummary } from "@/base-business/error-text";
import { DialogIndex, showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { OneRequest } from "@/base-ui/toast/one-request";
import { Toast } from "@/base-ui/toast/toast";
import { BaseLoadingState } from "@/bloc/base-loading-state";
import { Bloc, BlocEvent, type EventHandler } from "@/bloc/bloc";
import { ChargeAgent } from "@/charge/data/charge-agent";
import { ChargeFormItemStatus, ChargeInvoiceType, ChargeStatus } from "@/charge/data/charge-codes";
import type { ChargeFormItem } from "@/charge/data/charge-form-item";
import type { ChargeInvoiceDetailData } from "@/charge/data/charge-records";
import { PushScanSceneType } from "@/charge/data/push-scan-codes";
import { KIVError } from "@/common-base-module/errors";
import { userCenter } from "@/user-center/user-center";
import { ChargeExecuteStatus } from "../data/nurse-codes";
import { PatientOrderDataAgent } from "../data/patient-order-data-agent";
import { ExecuteRecordPage } from "../records/execute-record-page";
import { AstExecuteDialog } from "./ast-execute-dialog";
import { choiceOf, chosenItems, isSameInfusion } from "./execute-choice";
import { canExecute, executableParts } from "./execute-rules";
import { PatientOrderExecuteProductDialog } from "./patient-order-execute-product-dialog";

export class State extends BaseLoadingState {
  detailData: ChargeInvoiceDetailData | undefined;
  /** the clinic takes payments that patients make on their phones */
  canSendToPatient = false;

  /** another clinic of the chain has opened the sheet */
  get isCross(): boolean {
    const { clinicId } = this.detailData ?? {};
    return !!clinicId && clinicId !== userCenter.clinic?.clinicId;
  }

  get items(): ChargeFormItem[] {
    return this.detailData?.chargeForms?.flatMap((form) => form.chargeFormItems ?? []) ?? [];
  }

  get hasExecuteRecord(): boolean {
    return this.items.some((item) => executableParts(item).some((part) => part.itemIsExcuted));
  }

  get canPay(): boolean {
    const { status, isClosed } = this.detailData ?? {};
    return !isClosed && (status === ChargeStatus.unCharged || status === ChargeStatus.partCharged);
  }

  /** Only what nurses have opened themselves, and nobody has begun with. */
  get executeSheetCanDelete(): boolean {
    const { type, status, executeStatus = 0 } = this.detailData ?? {};
    return (
      type === ChargeInvoiceType.therapy &&
      status === ChargeStatus.unCharged &&
      executeStatus <= ChargeExecuteStatus.EXECUTION_ORDER_STATUS_UNEXECUTED &&
      !this.isCross &&
      !this.hasExecuteRecord
    );
  }

  canExecute(item: ChargeFormItem): boolean {
    return !this.detailData?.isClosed && canExecute(item, this.detailData?.onlyExecuteAfterPaid);
  }

  canTestSkin({ status = ChargeFormItemStatus.unCharged }: ChargeFormItem): boolean {
    const { isClosed, onlyExecuteAfterPaid } = this.detailData ?? {};
    return !isClosed && (status !== ChargeFormItemStatus.unCharged || !onlyExecuteAfterPaid);
  }
}

abstract class _Event extends BlocEvent {}
class _EventInit extends _Event {}
class _EventReload extends _Event {}
class _EventExecuteTap extends _Event {
  constructor(readonly formItem: ChargeFormItem) {
    super();
  }
}
class _EventAstTap extends _Event {
  constructor(readonly formItem: ChargeFormItem) {
    super();
  }
}
class _EventViewExecuteRecord extends _Event {}
class _EventBatchExecute extends _Event {}
class _EventPushToScan extends _Event {}
class _EventDeleteInvoice extends _Event {}

/** One sheet, as the nurse works on it. */
export class ExecuteInvoicePageBloc extends Bloc<State> {
  private readonly _innerState = new State();
  private readonly _executorTrigger = new Subject<void>();
  private readonly slowStep = new OneRequest();

  constructor(private readonly executeInvoiceId: string) {
    super();
    this._innerState.startLoading();
    void this.dispatch(new _EventInit());
  }

  initialState(): State {
    return this._innerState;
  }

  createEventHandlers(): Map<new (...args: any[]) => BlocEvent, EventHandler<State>> {
    return new Map<new (...args: any[]) => BlocEvent, EventHandler<State>>([
      [_EventInit, () => this._mapEventInit()],
      [_EventReload, () => this._executorTrigger.next()],
      [_EventExecuteTap, (event: _EventExecuteTap) => this._mapEventExecuteTap(event)],
      [_EventAstTap, (event: _EventAstTap) => this._mapEventAstTap(event)],
      [_EventViewExecuteRecord, () => this._mapEventViewExecuteRecord()],
      [_EventBatchExecute, () => this._mapEventBatchExecute()],
      [_EventPushToScan, () => this._mapEventPushToScan()],
      [_EventDeleteInvoice, () => this._mapEventDeleteInvoice()],
    ]);
  }

  requestReload(): void {
    void this.dispatch(new _EventReload());
  }
  requestExecute(formItem: ChargeFormItem): void {
    void this.dispatch(new _EventExecuteTap(formItem));
  }
  requestExecuteAst(formItem: ChargeFormItem): void {
    void this.dispatch(new _EventAstTap(formItem));
  }
  requestViewExecuteRecord(): void {
    void this.dispatch(new _EventViewExecuteRecord());
  }
  requestBatchExecute(): void {
    void this.dispatch(new _EventBatchExecute());
  }
  requestPushToScan(): void {
    void this.dispatch(new _EventPushToScan());
  }
  requestDeleteInvoice(): void {
    void this.dispatch(new _EventDeleteInvoice());
  }

  private async _mapEventInit(): Promise<void> {
    const state = this._innerState;
    this._executorTrigger
      .pipe(
        switchMap(() => {
          // what is there stays in sight while it is loaded anew
          if (!state.detailData) state.startLoading();
          this.emitState(state);
          return defer(() => from(PatientOrderDataAgent.getPatientOrderDetailInfo(this.executeInvoiceId))).pipe(
            map((detail) => ({ detail, error: undefined })),
            catchError((error: unknown) => of({ detail: undefined, error: new KIVError(error) })),
          );
        }),
      )
      .subscribe(({ detail, error }) => this.take(detail, error))
      .addToDisposableBag(this);
    PatientOrderDataAgent.patientOrderExecuteInvoicePublisher
      .subscribe(() => this._executorTrigger.next())
      .addToDisposableBag(this);
    this._executorTrigger.next();
    state.canSendToPatient = (await ChargeAgent.canShowChargePush().catchIgnore()) ?? false;
    this.emitState(state);
  }

  private take(detail: ChargeInvoiceDetailData | undefined, error: KIVError | undefined): void {
    const state = this._innerState;
    if (detail) {
      for (const form of detail.chargeForms ?? [])
        for (const item of form.chargeFormItems ?? [])
          Object.assign(item, { chargeFormId: form.id, sourceFormType__: form.sourceFormType });
      state.detailData = detail;
      state.stopLoading();
    } else if (state.detailData) void Toast.show(errorSummary(error), { warning: true });
    else state.setLoadingError(error);
    this.emitState(state);
  }

  /** The medicines of an infusion are given together. */
  private async _mapEventExecuteTap({ formItem }: _EventExecuteTap): Promise<void> {
    const state = this._innerState;
    if (state.canExecute(formItem)) {
      await this.execute(state.items.filter((item) => isSameInfusion(item, formItem) && state.canExecute(item)));
    } else if (canExecute(formItem)) void Toast.show("收费后才能执行", { warning: true });
  }

  private async _mapEventBatchExecute(): Promise<void> {
    const state = this._innerState;
    await this.execute(state.items.filter((item) => state.canExecute(item)));
  }

  private async execute(items: ChargeFormItem[]): Promise<void> {
    const choice = await PatientOrderExecuteProductDialog.show(choiceOf(items, true));
    const { id = "", name = "" } = userCenter.employee ?? {};
    if (!choice || (await showQueryDialog("确认执行？", `执行人：${name}`, "执行")) !== DialogIndex.positive) return;
    const done = await this.slowStep.run("正在保存", () =>
      PatientOrderDataAgent.chargeBatchExecute({ items: chosenItems(choice), executorIds: [id] }),
    );
    if (done === true) void Toast.show("执行成功", { success: true });
    else if (done !== undefined) void Toast.show(done ? errorSummary(done) : "执行失败", { warning: true });
  }

  private async _mapEventAstTap({ formItem }: _EventAstTap): Promise<void> {
    if (!this._innerState.canTestSkin(formItem)) return void Toast.show("收费后才能皮试", { warning: true });
    const answer = await AstExecuteDialog.show(formItem);
    if (!answer) return;
    try {
      await this.slowStep.run("正在保存", () =>
        PatientOrderDataAgent.astExecute(formItem.id ?? "", answer.result, answer.description),
      );
      PatientOrderDataAgent.patientOrderExecuteInvoicePublisher.next();
    } catch (error) {
      void Toast.show(errorSummary(error), { warning: true });
    }
  }

  private _mapEventViewExecuteRecord(): void {
    const { detailData } = this._innerState;
    if (detailData) void KIVNavigator.navigateToPage(<ExecuteRecordPage detailData={detailData} />);
  }

  private async _mapEventPushToScan(): Promise<void> {
    const { detailData, canSendToPatient } = this._innerState;
    const { PushToPayDialog } = await import("@/views/push-to-pay/push-to-pay-dialog");
    await PushToPayDialog.show({
      patientOrderId: detailData?.patientOrderId,
      type: PushScanSceneType.performStaion,
      isShowSendBtn: canSendToPatient,
      onPaySuccess: () => PatientOrderDataAgent.patientOrderExecuteInvoicePublisher.next(),
    });
  }

  private async _mapEventDeleteInvoice(): Promise<void> {
    if ((await showQueryDialog("确定删除执行单？", "删除后不能恢复", "删除")) !== DialogIndex.positive) return;
    try {
      await this.slowStep.run("正在删除", () =>
        PatientOrderDataAgent.deleteExecuteInvoice(this._innerState.detailData?.id ?? ""),
      );
      // the page itself has nothing left to load
      this.closeDisposables();
      KIVNavigator.pop();
      PatientOrderDataAgent.patientOrderExecuteInvoicePublisher.next();
    } catch (error) {
      void Toast.show(errorSummary(error), { warning: true });
    }
  }
}
