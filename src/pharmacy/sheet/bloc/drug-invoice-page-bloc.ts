/*
 * Carries out the operations on an open dispensing sheet: handing out, refunding, handing out
 * again, the prescription steps and the parcel. Each request method dispatches an event, and the
 * handler for that event asks the user where needed and then calls the pharmacy service. Handing
 * out and the steps end in `change`, which sends the call, reads the sheet again and reports the
 * outcome; the audit, compounding and processing steps first go through `pass`, which checks that
 * their progress on screen is still current. The refund page and the parcel editor bypass `change`
 * and update the state themselves. The sheet, the lock hint and the operation records come from
 * the inherited state.
 */
import { errorSummary, errorToStr } from "@/base-business/error-text";
import { DialogIndex, showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import { LoadingDialog } from "@/base-ui/toast/loading-dialog";
import { OneRequest } from "@/base-ui/toast/one-request";
import { Toast } from "@/base-ui/toast/toast";
import { actionEvent, type BlocEvent } from "@/bloc/bloc";
import { deliveryToSave } from "@/charge/delivery/delivery-to-save";
import { JsonMapper } from "@/common-base-module/json-mapper";
import type { DeliveryInfo } from "@/data/patient/delivery-info";
import { isRefused } from "@/net/refusal";
import type { DispensingForm } from "../../data/dispensing-form";
import { formsToSend } from "../../data/dispensing-requests";
import type { DispensingSheet } from "../../data/dispensing-sheet";
import { PharmacyDataAgent } from "../../data/pharmacy-data-agent";
import type { ReDispenseCheckDetail } from "../../data/re-dispense-records";
import { chosenForms, faultOf, formsWith, partsOf } from "./dispensing-choice";
import { DispensingSheetBloc, hasOwnStep } from "./dispensing-sheet-bloc";
import * as events from "./sheet-events";
import { sheetPages as pages, type StepChoice, type StepOptions } from "./sheet-pages";

export { ScrollToFocusItemState, State } from "./sheet-state";

/** The page of one dispensing sheet, as long as it is open. */
export class DrugInvoicePageBloc extends DispensingSheetBloc {
  /**
   * One instance serves all operations of the page, which is how `change` can see that another one
   * is running. It is assigned only after the base constructor has returned, and that constructor
   * already dispatches the init event, so the init path must not use it.
   */
  private readonly slowStep = new OneRequest(this);

  requestDispensingMedicine(): void {
    this.operate(new events._EventDispensingMedicine());
  }
  /** Possible at any time: a refund may wait for it. */
  requestRefundMedicine(): void {
    void this.dispatch(new events._EventRefundMedicine());
  }
  requestReDispensing(): void {
    this.operate(new events._EventReDispensing());
  }
  requestUpdatePrescriptionStatus(): void {
    this.operate(new events._EventUpdatePrescriptionStatus());
  }
  requestCancelAuditDispense(): void {
    this.operate(new events._EventCancelAuditDispense());
  }
  requestUpdatePrescriptionCompoundStatus(): void {
    this.operate(new events._EventUpdatePrescriptionCompoundStatus());
  }
  requestCancelCompoundDispense(): void {
    this.operate(new events._EventCancelCompoundDispense());
  }
  requestUpdateProcessStatus(): void {
    this.operate(new events._EventUpdateProcessStatus());
  }
  requestUpdateDeliveryStatus(): void {
    this.operate(new events._EventUpdateDeliveryStatus());
  }
  /** `opened` is the parcel before editing. */
  requestUpdateDeliveryInfo(edited: DeliveryInfo, opened: DeliveryInfo): void {
    this.operate(new events._EventUpdateDeliveryInfo(edited, opened));
  }

  /** Runs an operation. If the sheet is locked, tells why instead. */
  private operate(event: BlocEvent): void {
    // An empty or missing hint means not locked. The hint is tested when the request comes in,
    // before the event is dispatched; the handlers don't test it again.
    const { lockHint } = this.innerState;
    if (lockHint) void Toast.show(lockHint, { warning: true });
    else void this.dispatch(event);
  }

  /**
   * Runs a step and loads the sheet again. After a failure, the sheet's records tell whether the step has worked
   * anyway, so that nothing is handed out twice.
   */
  private async change(message: string, step: () => Promise<unknown>, done: string): Promise<void> {
    // A second tap while a request is running is dropped without a message, so the same step isn't
    // sent twice.
    if (this.slowStep.isRunning) return;
    // This has to be taken before the step runs, because the reload below replaces the records in
    // the state and the comparison needs the old ones.
    const { operationRecords: known } = this.innerState;
    await this.slowStep.run(message, async () => {
      // The rejection is turned into a value so that the reload happens after a failure too. A
      // rejection without a reason becomes an Error, since `undefined` stands for success here.
      const error = await step().then(
        () => undefined,
        (reason: unknown) => reason ?? new Error(message),
      );
      // who was refused keeps what he has chosen and typed
      await this.reload(isRefused(error));
      // Three outcomes: no error counts as done; a refusal never does; any other error, such as a
      // lost answer, counts as done if the freshly read records show an own step that `known`
      // lacks. In that last case the user sees the success text although the call itself has
      // failed. The reload must therefore come before this line.
      const isDone = !error || (!isRefused(error) && hasOwnStep(this.innerState.operationRecords, known));
      void Toast.show(isDone ? done : errorSummary(error), isDone ? { success: true } : { warning: true });
    });
  }

  // ------------------------------------------------------------ over the counter, and back

  @actionEvent(events._EventDispensingMedicine)
  protected async _mapEventDispengingDrug(): Promise<void> {
    const { sheet } = this;
    // The hint of the state takes precedence; the chosen forms are checked only if there is none.
    // Either one ends the operation before anything is sent.
    const obstacle = this.innerState.checkHint || faultOf(chosenForms(sheet));
    if (obstacle) {
      void Toast.show(obstacle, { warning: true });
      return;
    }
    // A sheet waiting for delivery that may be handed out in parts gets its forms from a page,
    // which works on a copy so that leaving it changes nothing here. In the other cases the forms
    // are those chosen on this page. No forms from the page means nothing is sent.
    const forms =
      sheet.waitingDelivery && !this.innerState.isWholeSheetOperateEnabled
        ? await pages.deliveryItems({ dispenseDetail: JsonMapper.copy(sheet) })
        : chosenForms(sheet);
    if (forms) await this.dispense(forms);
  }

  /**
   * Shared by the first handing out, which leaves `isReDispense` undefined, and by handing out
   * again, which passes the sheet's flag. Dispensers without an employee id drop out: with the ids
   * "a", undefined and "b", the request carries "a" and "b". The delivery fields stay undefined if
   * the sheet has no parcel.
   */
  private dispense(forms: readonly DispensingForm[], isReDispense?: number): Promise<void> {
    const { id, deliveryInfo, count } = this.sheet;
    const request = {
      dispensingForms: formsToSend(forms),
      dispensedByIds: this.innerState.selectDispenser.flatMap(({ employeeId }) => employeeId ?? []),
      isReDispense,
      isDecoction: count.allUnfinishStatus > 0 ? 1 : 0,
      deliveryCompanyId: deliveryInfo?.deliveryCompany?.id,
      deliveryOrderNo: deliveryInfo?.deliveryOrderNo,
    };
    return this.change("正在发药", () => PharmacyDataAgent.dispenseMedicine(id!, request), "发药成功");
  }

  @actionEvent(events._EventRefundMedicine)
  protected async _mapEventRefundMedicine(): Promise<void> {
    const { isWholeSheetOperateEnabled, isDoseRefundType } = this.innerState;
    // The page gets the sheet as it was received, so amounts typed here for the next handing out
    // don't show up as handed out. Only `undefined` counts as leaving without a result; any other
    // answer reloads the sheet and drops the current choices.
    const returned = await pages.refund({
      invoiceDetail: this.received!,
      isWholeSheetOperateEnabled,
      isDoseRefundType,
    });
    if (returned !== undefined) await this.reload();
  }

  /** Hands out all returned medicines again. */
  @actionEvent(events._EventReDispensing)
  protected async _mapEventReDispensing(): Promise<void> {
    let detail: ReDispenseCheckDetail | undefined;
    try {
      // If the calculation fails, `detail` stays undefined, the page isn't opened and the handler
      // ends at the missing plan below. Leaving the page ends it in the same place.
      detail = await this.slowStep.load("正在计算", () => PharmacyDataAgent.reDispenseDetailCalculate(this.invoiceId));
    } catch (error) {
      void Toast.show(errorSummary(error), { warning: true });
    }
    const chosen = detail && (await pages.reDispense({ dispensingCheckDetail: detail }));
    const plan = chosen?.dispensingSheetCalculateResult;
    if (!plan) return;
    if (!plan.canReDispense) {
      void Toast.show("库存不足，不能重新发药", { warning: true });
      return;
    }
    // The status and the counts below are changed on a copy, because `received` has to stay as the
    // service sent it: refunds and later comparisons rely on it.
    const sheet = JsonMapper.copy(this.received!);
    sheet.setReDispensingStatus();
    // Keyed by the id of the item on the sheet: a planned item with id 9 and `associateFormItemId`
    // 4 is found under 4, one without an associated id under its own. A plan without forms gives
    // an empty map.
    const planned = new Map(
      plan.dispensingForms?.flatMap(itemsOf).map((item) => [item.associateFormItemId ?? item.id, item]),
    );
    // leave out what was refunded
    const forms = formsWith(sheet, ({ id }) => planned.has(id));
    // The parts of each item are looked up on their own, so each takes the batches planned under
    // its id, or none if the plan has no such id. With a `unitCount` of 10 and a
    // `supportReDispense` of 6, 6 are sent; a 0 is kept as 0, and only a missing value falls back
    // to 10.
    for (const item of forms.flatMap(itemsOf).flatMap(partsOf)) {
      item.dispenseBatches = planned.get(item.id)?.dispenseBatches;
      // a part of the returned quantity may have been refunded
      item.unitCount = item.supportReDispense ?? item.unitCount;
    }
    await this.dispense(forms, sheet.isReDispense);
  }

  // ------------------------------------------------------------ the steps beside it

  @actionEvent(events._EventUpdatePrescriptionStatus)
  protected _mapEventUpdatePrescriptionStatus(): Promise<void> {
    // Auditing sends just the first of the chosen operators, as processing does, while compounding
    // sends them all.
    return this.pass(pages.audit, "审方完成", (id, formIds, [operatorId]) =>
      PharmacyDataAgent.updatePrescriptionStatus(id, formIds, operatorId),
    );
  }

  @actionEvent(events._EventUpdatePrescriptionCompoundStatus)
  protected _mapEventUpdatePrescriptionCompoundStatus(): Promise<void> {
    return this.pass(pages.compound, "调配完成", (id, formIds, operatorIds) =>
      PharmacyDataAgent.updatePrescriptionCompoundStatus(id, formIds, operatorIds),
    );
  }

  @actionEvent(events._EventUpdateProcessStatus)
  protected _mapEventUpdateProcessStatus(): Promise<void> {
    return this.pass(pages.process, "加工完成", (id, formIds, [operatorId], forms) => {
      const pickUpTimes = forms.map((form) => ({ formId: form.id!, takeMedicationTime: form.takeMedicationTime }));
      return PharmacyDataAgent.updateProcessStatus(id, formIds, operatorId, pickUpTimes);
    });
  }

  /**
   * The common path of auditing, compounding and processing: read again, compare, let the user
   * choose, send. `choose` opens the page of the step and gives undefined when it is left. `send`
   * gets the form ids along with the forms themselves, because processing also needs the pick-up
   * time of each form.
   */
  private async pass(
    choose: (options: StepOptions) => Promise<StepChoice | undefined>,
    done: string,
    send: (id: string, formIds: string[], operatorIds: string[], forms: DispensingForm[]) => Promise<unknown>,
  ): Promise<void> {
    // Taken as a string before the reload, which replaces the sheet in the state.
    const before = progressOf(this.sheet);
    // colleagues do these steps too, and nobody tells this phone
    const isRead = await this.slowStep.load("正在核对", () => this.reload(true).then(() => true));
    // Both tests are needed: `reload` doesn't reject when reading fails but puts the error into
    // the state, so `isRead` alone would let the step go on with the old sheet.
    if (!isRead || this.innerState.loadError) return;
    if (progressOf(this.sheet) !== before) {
      void Toast.show("发药单已变化，请核对", { warning: true });
      return;
    }
    const { isWholeSheetOperateEnabled, drugDoctorList: employeeList } = this.innerState;
    // The page gets a copy of the sheet just read, so what is edited there reaches the service
    // only through the returned choice.
    const choice = await choose({
      invoiceDetail: JsonMapper.copy(this.sheet),
      isWholeSheetOperateEnabled,
      employeeList,
    });
    if (!choice) return;
    const { forms, operatorIds } = choice;
    const formIds = forms.map((form) => form.id!);
    await this.change("正在保存", () => send(this.invoiceId, formIds, operatorIds, forms), done);
  }

  @actionEvent(events._EventCancelAuditDispense)
  protected _mapEventCancelAuditDispense(): Promise<void> {
    return this.takeBack("审方", () => PharmacyDataAgent.cancelPrescriptionStatus(this.invoiceId));
  }

  @actionEvent(events._EventCancelCompoundDispense)
  protected _mapEventCancelCompoundDispense(): Promise<void> {
    return this.takeBack("调配", () => PharmacyDataAgent.cancelPrescriptionCompoundStatus(this.invoiceId));
  }

  /**
   * `step` is the name of the step as it appears in the question, the button and the success text.
   * Anything but the positive answer, closing the dialog included, sends nothing.
   */
  private async takeBack(step: string, send: () => Promise<unknown>): Promise<void> {
    const answer = await showQueryDialog(`确定取消${step}吗？`, `所有处方都需要重新${step}`, `取消${step}`, "返回");
    if (answer === DialogIndex.positive) await this.change("正在保存", send, `已取消${step}`);
  }

  // ------------------------------------------------------------ the parcel

  @actionEvent(events._EventUpdateDeliveryInfo)
  protected async _mapEventUpdateDeliveryInfo({ edited, opened }: events._EventUpdateDeliveryInfo): Promise<void> {
    const dialog = new LoadingDialog("正在保存");
    try {
      // nobody tells this phone what colleagues have changed
      const read = () => PharmacyDataAgent.getDispensingSheet(this.invoiceId);
      const sheet = await this.slowStep.run("正在核对", read);
      // Three versions go in: the parcel as the service has it now, as edited, and as it was when
      // editing began. If the service has none, the opened one takes its place. No result ends the
      // handler before the saving dialog is shown.
      const info = sheet && (await deliveryToSave(sheet.deliveryInfo ?? opened, edited, opened));
      if (!info) return;
      dialog.show();
      await PharmacyDataAgent.updateDeliveryInfo(this.invoiceId, info);
      await dialog.success("保存成功", 1000);
      // The saved parcel is put into the state only after the service has accepted it. There is no
      // reload here, so choices and typed amounts survive.
      this.sheet.deliveryInfo = info;
    } catch (error) {
      await dialog.fail(`保存失败：${errorToStr(error)}`, 1000);
    }
    this.update();
  }

  @actionEvent(events._EventUpdateDeliveryStatus)
  protected async _mapEventUpdateDeliveryStatus(): Promise<void> {
    const { patient, deliveryInfo } = this.sheet;
    // The visit's other sheets are shown for confirmation; this one is left out because it is the
    // sheet being sent. The list is empty until they have been read.
    const dispensingForms = this.innerState.orderSheets.filter(({ id }) => id !== this.invoiceId);
    const answer = await pages.confirmDelivery({ patient, deliveryInfo, dispensingForms });
    if (answer !== DialogIndex.positive) return;
    await this.change("正在保存", () => PharmacyDataAgent.completeDelivery(this.invoiceId), "已发货");
  }
}

/** How far the steps are that prescriptions have to pass. */
const progressOf = ({ auditedStatus, compoundedStatus, dispensingForms = [] }: DispensingSheet): string =>
  [auditedStatus, compoundedStatus, ...dispensingForms.map(({ processedStatus }) => processedStatus)].join();

/**
 * A form without items counts as an empty list, so the calls to `flatMap` above need no test of
 * their own.
 */
const itemsOf = ({ dispensingFormItems = [] }: DispensingForm) => dispensingFormItems;
