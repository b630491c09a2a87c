import { catchError, from, map, type Observable, of, Subject, switchMap } from "rxjs";
import { errorSummary } from "@/base-business/error-text";
import { onlineMessageManager } from "@/base-business/online-message/online-message-manager";
import { showConfirmDialog } from "@/base-ui/dialog/confirm-dialog";
import { focusedInput } from "@/base-ui/text-input/focused-input";
import { OneRequest } from "@/base-ui/toast/one-request";
import { Toast } from "@/base-ui/toast/toast";
import { actionEvent } from "@/bloc/bloc";
import { WorkingStateBloc } from "@/bloc/working-state-bloc";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { add, canExist, subtract } from "@/data/goods/quantities";
import { OnlinePropertyConfigProvider } from "@/data/settings/online-property-config-provider";
import { isOn } from "@/data/settings/switches";
import { isRefused } from "@/net/refusal";
import type { EmployeeBusAuthorization } from "@/user-center/business-auth";
import { ChargeAgent } from "../data/charge-agent";
import { ChargeCalculatePayType, ChargeCalculateRspData } from "../data/charge-calculation";
import {
  ChargeFormItemStatus,
  ChargeStatus,
  PreCheckItemType,
  type RefundRestrictionStatus,
} from "../data/charge-codes";
import type { ChargeForm, ChargeFormItem, ChargeInvoiceDetailData } from "../data/charge-records";
import { herbsFor } from "../data/form-preparer";
import type { ChargeRefundData, PreCheckItem, RefundAuditorItem } from "../data/payment/payment-records";
import { restrictionHint } from "../data/payment/refund-restrictions";
import { tooFewDoses } from "../utils/herbal-forms";
import { isHerb } from "../utils/processing";
import { ChargeRefundAuditDialog } from "./charge-refund-audit-dialog";
import { ChargeRefundPayPage } from "./charge-refund-pay-page";
import * as events from "./refund-events";
import {
  billedItems,
  executedOf,
  formsToRefund,
  guessRefundUnitCount,
  isFormula,
  mostOf,
  obstacleToWhole,
  refundableItems,
} from "./refund-lines";

export class State {
  readonly selects = new Set<ChargeFormItem>();
  readonly countInputItems = new Map<ChargeFormItem, number>();
  /** lines of which the patient has got a part already */
  readonly handedOut = new Set<ChargeFormItem>();
  calculateRspData = new ChargeCalculateRspData();
  /** the amount that is refunded now; the rest remains owed to the patient */
  realRefundFee: number | undefined;
  calculatingRefund = false;
  calculateRefundFailed: unknown;

  constructor(
    readonly detailData: ChargeInvoiceDetailData,
    /** Whether the sheet can only be refunded completely. */
    readonly isWhole: boolean,
  ) {}

  /** Why nothing can be refunded now, if the sheet can only be refunded completely. */
  get obstacle(): string | undefined {
    return this.isWhole ? obstacleToWhole(this.detailData) : undefined;
  }
  /** The amount for lines that were refunded before, but not paid out yet. */
  get owedRefundFee(): number {
    return this.detailData.chargeSheetSummary?.owedRefundFee ?? 0;
  }
  get totalRefundFee(): number {
    return add(this.calculateRspData.needRefundFee, this.owedRefundFee);
  }
  /** The amount by which bargaining has raised the price of the sheet. */
  get netAdjustmentFee(): number {
    return Math.max(0, this.detailData.chargeSheetSummary?.netAdjustmentFee ?? 0);
  }
  /** Whether the bargained change of the total is refunded too, which happens with the last of the lines. */
  get adjustmentFeeCheck(): boolean {
    const { detailData, selects, countInputItems, handedOut } = this;
    const isGone = (item: ChargeFormItem) => {
      if (item.status === ChargeFormItemStatus.refunded) return true;
      const isAll = countInputItems.get(item) === mostOf(item) && item.doseCount === item.__allCanRefundDoseCount;
      return selects.has(item) && isAll && !handedOut.has(item);
    };
    const items = (detailData.chargeForms ?? []).flatMap(billedItems);
    return items.length > 0 && items.every(isGone);
  }
  get refundAdjustmentFee(): number {
    return this.adjustmentFeeCheck ? this.netAdjustmentFee : 0;
  }
  get realRefundFeeError(): string | undefined {
    return (this.realRefundFee ?? 0) > this.totalRefundFee ? "超过应退金额" : undefined;
  }

  isChargeItemSelected(item: ChargeFormItem): boolean {
    return this.selects.has(item);
  }
  /** Whether a group counts as selected. This depends on its first line of which anything can be refunded. */
  isChargeFormSelected(forms: readonly ChargeForm[]): boolean {
    const first = refundableItems(forms).find((item) => this.selects.has(item) || this.countInputItems.get(item));
    return !!first && this.selects.has(first);
  }
  clone(): State {
    return Object.assign(Object.create(State.prototype) as State, this);
  }
}

/** Whether the patient keeps some doses of a herb. */
const isPart = ({ canRefund, doseCount = 0, __allCanRefundDoseCount: all = 0 }: ChargeFormItem) =>
  canRefund && doseCount < all;

const isLess = ({ canRefundDoseCount = 0, doseCount = 1, unitCount, ...item }: ChargeFormItem): boolean =>
  canRefundDoseCount < doseCount || mostOf(item) !== unitCount;

function isHandedOut(item: ChargeFormItem): boolean {
  if (item.status === ChargeFormItemStatus.refunded) return false;
  return !item.canRefund || (item.status === ChargeFormItemStatus.charged && isLess(item));
}

/** Of what is missing, a part was refunded before. Only the service knows whether the patient has the rest. */
const isUnclear = (item: ChargeFormItem): boolean =>
  item.status === ChargeFormItemStatus.partRefund && item.canRefund && isLess(item);

/** Chooses what is refunded of a paid sheet. It works on a copy of the sheet. */
export class ChargeInvoiceRefundDialogBloc extends WorkingStateBloc<State> {
  protected readonly innerState: State;
  private readonly _chargeCalculateTrigger = new Subject<void>();
  private readonly request = new OneRequest(this);

  constructor(
    detailData: ChargeInvoiceDetailData,
    enableWholeChargeRefund: boolean,
    private readonly onRefunded: () => void,
  ) {
    super();
    const isWhole = enableWholeChargeRefund || detailData.status === ChargeStatus.partCharged;
    this.innerState = new State(JsonMapper.copy(detailData), isWhole);
    const outcomes = this._chargeCalculateTrigger.pipe(switchMap(() => this.calculate()));
    this.addDisposable(outcomes.subscribe((event) => void this.dispatch(event)));
    const news = onlineMessageManager
      .follow(onlineMessageManager.chargeMsgObserver, ({ chargeSheetId }) => chargeSheetId === detailData.id)
      .pipe(switchMap(() => ChargeAgent.getChargeInvoiceDetail(detailData.id!).catchIgnore()));
    this.addDisposable(news.subscribe((sheet) => sheet && this.takeReturns(sheet)));
    void this.dispatch(new events._EventInit());
  }

  requestToggleItemSelect(item: ChargeFormItem): void {
    void this.dispatch(new events._EventToggleItemSelect(item));
  }
  requestToggleChargeFormSelect(chargeForms: readonly ChargeForm[]): void {
    void this.dispatch(new events._EventToggleChargeFormSelect(chargeForms));
  }
  requestUpdateItemInputCount(item: ChargeFormItem, count: number | undefined): void {
    void this.dispatch(new events._EventUpdateItemInputCount(item, count));
  }
  requestModifyAllDoseCount(chargeForm: ChargeForm, value: number): void {
    void this.dispatch(new events._EventModifyAllDoseCount(chargeForm, value));
  }
  requestUpdateRealRefundFee(fee: number | undefined): void {
    void this.dispatch(new events._EventUpdateRealRefundFee(fee));
  }
  requestReCalculatePrice(): void {
    this._chargeCalculateTrigger.next();
  }
  requestSubmit(): void {
    void this.dispatch(new events._EventSubmit());
  }

  // ------------------------------------------------------------ the choice

  @actionEvent(events._EventInit)
  protected _mapEventInit(): void {
    const { detailData, handedOut, isWhole } = this.innerState;
    const billed = detailData.chargeForms?.flatMap(billedItems) ?? [];
    for (const item of billed) if (isHandedOut(item)) handedOut.add(item);
    if (!isWhole) void this.findHandedOut(billed.filter(isUnclear));
    this.offer(refundableItems(detailData.chargeForms));
    this.recalculate();
  }

  /** Suggests how much of these lines is refunded. Where there is nothing to choose, they are chosen. */
  private offer(items: readonly ChargeFormItem[]): void {
    const { detailData, countInputItems, isWhole, obstacle, selects } = this.innerState;
    for (const item of items) {
      countInputItems.set(item, guessRefundUnitCount(item));
      item.__allCanRefundDoseCount = item.canRefundDoseCount;
      item.doseCount = item.canRefundDoseCount;
    }
    const all = refundableItems(detailData.chargeForms);
    if (isWhole ? obstacle : all.length !== 1) return;
    for (const item of all) if (countInputItems.get(item)) selects.add(item);
  }

  /** The patient may bring medicines back to the pharmacy while the cashier waits for that. */
  private takeReturns({ chargeForms = [] }: ChargeInvoiceDetailData): void {
    const { detailData, handedOut, selects } = this.innerState;
    const { size } = selects;
    const now = new Map(chargeForms.flatMap(billedItems).map((item) => [item.id, item]));
    const billed = detailData.chargeForms?.flatMap(billedItems) ?? [];
    const returned = billed.filter((item) => !item.canRefund && now.get(item.id)?.canRefund);
    if (returned.length === 0) return;
    for (const item of returned) {
      const { canRefundUnitCount, canRefundDoseCount, canRefundDeductCount } = now.get(item.id)!;
      Object.assign(item, { canRefundUnitCount, canRefundDoseCount, canRefundDeductCount });
      if (!isHandedOut(item)) handedOut.delete(item);
    }
    this.offer(returned);
    if (selects.size > size) this.recalculate();
    else this.update();
  }

  private async findHandedOut(items: readonly ChargeFormItem[]): Promise<void> {
    const { detailData, handedOut } = this.innerState;
    if (items.length === 0) return;
    const chargeForms = formsToRefund(items, new Map());
    const { rows = [] } =
      (await ChargeAgent.checkChargeRefundPreCheck(detailData.id!, { chargeForms }).catchIgnore()) ?? {};
    const names = rows.filter(({ type }) => type === PreCheckItemType.UNRETURNED).map((row) => row.chargeFormItemId);
    const found = items.filter(({ id }) => names.includes(id));
    if (found.length === 0 || this.isDisposed) return;
    for (const item of found) handedOut.add(item);
    this.keepProcessing();
    this.recalculate();
  }

  @actionEvent(events._EventToggleItemSelect)
  protected _mapEventToggleItemSelect({ item }: events._EventToggleItemSelect): void {
    const { selects, isWhole, detailData } = this.innerState;
    const form = detailData.chargeForms?.find((one) => refundableItems([one]).includes(item));
    if (isWhole || !form) return;
    if (!selects.delete(item)) selects.add(item);
    if (isHerb(item)) this.keepDosesAlike(form, selects.has(item));
    this.recalculateForTap();
  }

  /** Doses that stay keep all their herbs, so if only some doses of a formula are refunded, then of every herb. */
  private keepDosesAlike(formula: ChargeForm, isRefunded: boolean): void {
    if (!isFormula(formula) || !billedItems(formula).some(isPart)) return;
    for (const herb of refundableItems([formula]).filter(isHerb))
      this.innerState.selects[isRefunded ? "add" : "delete"](herb);
  }

  /** Selects all lines of the forms, or none if the first one is selected. */
  @actionEvent(events._EventToggleChargeFormSelect)
  protected _mapEventToggleChargeFormSelect({ chargeForms }: events._EventToggleChargeFormSelect): void {
    const { innerState: state } = this;
    if (state.isWhole) return;
    const isBegun = state.isChargeFormSelected(chargeForms);
    for (const item of refundableItems(chargeForms)) {
      if (isBegun) state.selects.delete(item);
      else if (state.countInputItems.get(item)) state.selects.add(item);
    }
    this.keepProcessing();
    this.recalculateForTap();
  }

  /** Herbs of which some doses stay were processed and sent. The cashier can still choose the fees by themselves. */
  private keepProcessing(): void {
    const { detailData, handedOut, selects } = this.innerState;
    const { chargeForms = [] } = detailData;
    const stays = (herb: ChargeFormItem) => handedOut.has(herb) || isPart(herb);
    for (const form of chargeForms) {
      // an outside pharmacy's fees are on the form with its herbs
      const herbs = isFormula(form) ? form : herbsFor(form, chargeForms);
      if (!herbs || !billedItems(herbs).filter(isHerb).some(stays)) continue;
      for (const item of billedItems(form)) if (!isHerb(item)) selects.delete(item);
    }
  }

  @actionEvent(events._EventUpdateItemInputCount)
  protected _mapEventUpdateItemCount({ item, count = 0 }: events._EventUpdateItemInputCount): void {
    this.innerState.countInputItems.set(item, Math.min(count, mostOf(item)));
    this.recalculate();
  }

  /** Changes how many doses of a formula are refunded, because herbs are only refunded by the dose. */
  @actionEvent(events._EventModifyAllDoseCount)
  protected _mapEventModifyAllDoseCount({ chargeForm, value }: events._EventModifyAllDoseCount): void {
    const doseCount = Math.min(Math.max(1, value), chargeForm.currentCanRefundDoseCount);
    if (chargeForm.usageInfo) chargeForm.usageInfo.doseCount__ = doseCount;
    for (const item of billedItems(chargeForm)) {
      // the patient may have returned fewer doses of this herb than of others
      const doses = Math.min(doseCount, item.__allCanRefundDoseCount ?? doseCount);
      if (item.canRefund) Object.assign(item, { doseCount: doses, canRefundDoseCount: doses });
    }
    this.keepDosesAlike(
      chargeForm,
      billedItems(chargeForm).some((item) => isHerb(item) && this.innerState.selects.has(item)),
    );
    this.keepProcessing();
    this.recalculate();
  }

  // ------------------------------------------------------------ what it comes to

  /** Leaves the input before calculating, because an input in use wouldn't show the new total. */
  private recalculateForTap(): void {
    focusedInput.current?.blur();
    this.recalculate();
  }

  private recalculate(): void {
    this.update();
    this._chargeCalculateTrigger.next();
  }

  private calculate(): Observable<events._EventUpdateCalculatePrice> {
    const { detailData: sheet, selects, countInputItems, refundAdjustmentFee, obstacle } = this.innerState;
    const done = (needRefundFee: number) =>
      of(
        new events._EventUpdateCalculatePrice({ rsp: Object.assign(new ChargeCalculateRspData(), { needRefundFee }) }),
      );
    if (obstacle) return done(0);
    // a partly paid sheet is refunded completely
    const { receivedFee, owedRefundFee } = sheet.chargeSheetSummary ?? {};
    if (sheet.status === ChargeStatus.partCharged) return done(subtract(receivedFee, owedRefundFee));
    if (selects.size === 0 && refundAdjustmentFee === 0) return done(0);
    void this.dispatch(new events._EventUpdateCalculatePrice({ calculating: true }));
    const reply = ChargeAgent.postChargeInvoiceCalculate({
      payMode: ChargeCalculatePayType.refund,
      chargeSheetId: sheet.id,
      memberId: sheet.memberId,
      patientId: sheet.patientId,
      promotions: sheet.promotions,
      giftPromotions: sheet.giftRulePromotions,
      selects: [...selects],
      refundItemInputCount: countInputItems,
      expectedAdjustmentFee: refundAdjustmentFee,
    });
    return from(reply).pipe(
      map((rsp) => new events._EventUpdateCalculatePrice({ rsp })),
      catchError((error: unknown) => of(new events._EventUpdateCalculatePrice({ error }))),
    );
  }

  /** A new total takes the place of what was typed. */
  @actionEvent(events._EventUpdateCalculatePrice)
  protected async _mapEventUpdateCalculatePrice({ outcome }: events._EventUpdateCalculatePrice): Promise<void> {
    const { innerState: state } = this;
    const { calculating = false, error, rsp } = outcome;
    if (rsp) {
      state.calculateRspData = rsp;
      state.realRefundFee = state.totalRefundFee;
    }
    Object.assign(state, { calculatingRefund: calculating, calculateRefundFailed: error });
    this.update();
    // such as the order to an outside pharmacy, which somebody has paid since the dialog opened
    if (isRefused(error)) await this.endOutdated(errorSummary(error));
  }

  @actionEvent(events._EventUpdateRealRefundFee)
  protected _mapEventUpdateRealRefundFee({ fee }: events._EventUpdateRealRefundFee): void {
    this.innerState.realRefundFee = fee;
    this.update();
  }

  // ------------------------------------------------------------ refunding

  /** Whether lines are refunded, and not only money that is owed for earlier refunds. */
  private get isRefund(): boolean {
    return this.innerState.selects.size > 0 || this.innerState.refundAdjustmentFee > 0;
  }

  /** Why the selection can't be refunded; undefined if it can. */
  private get fault(): string | undefined {
    const { selects, countInputItems, owedRefundFee, calculateRefundFailed, realRefundFeeError } = this.innerState;
    const { detailData, isWhole, obstacle, realRefundFee, totalRefundFee } = this.innerState;
    if (calculateRefundFailed !== undefined) return `计算费用失败：${errorSummary(calculateRefundFailed)}`;
    const isOwedOnly = !this.isRefund && owedRefundFee > 0;
    if (obstacle && !isOwedOnly) return obstacle;
    if (!this.isRefund && !isOwedOnly) {
      if (refundableItems(detailData.chargeForms).length === 0) return "没有可退费的项目，已发的药品请先退药";
      // of a whole sheet, only what was carried out isn't chosen, and the cashier can't choose it
      return isWhole ? "剩余项目已执行，撤销执行后才能退费" : "请选择退费项目";
    }
    const empty = [...selects].find((item) => !countInputItems.get(item));
    if (empty) return `请输入${empty.displayName}的退费数量`;
    const split = [...selects].find(
      (item) => !canExist(countInputItems.get(item)!, { goods: item.goodsInfo, unit: item.unit, held: mostOf(item) }),
    );
    if (split) return `${split.displayName}只能按最小单位的整数倍退费`;
    const rest = this.tooSmallRest();
    if (rest) return rest;
    // lines can be refunded without paying out the money, but only if the cashier enters that
    if (totalRefundFee > 0 && (realRefundFee === undefined || (isOwedOnly && !realRefundFee))) return "请输入实退金额";
    return realRefundFeeError && "实退金额不能超过应退金额";
  }

  /** Why an outside pharmacy won't prepare what is left of an order. */
  private tooSmallRest(): string | undefined {
    const { selects, detailData } = this.innerState;
    for (const form of detailData.chargeForms ?? []) {
      const herbs = refundableItems([form]).filter(isHerb);
      if (!herbs.some((herb) => selects.has(herb))) continue;
      const doses = Math.max(
        ...herbs.map((herb) => subtract(herb.__allCanRefundDoseCount, selects.has(herb) ? herb.doseCount : 0)),
      );
      const reason = doses > 0 && tooFewDoses(form, doses);
      if (reason) return `${reason}，不能只留${doses}剂`;
    }
    return undefined;
  }

  @actionEvent(events._EventSubmit)
  protected async _mapEventSubmit(): Promise<void> {
    const { fault, innerState: state } = this;
    if (state.calculatingRefund) return;
    if (fault) {
      void Toast.show(fault, { warning: true });
      return;
    }
    const chargePayData: ChargeRefundData = {
      chargeInvoiceDetailData: state.detailData,
      selects: [...state.selects],
      refundItemInputCount: state.countInputItems,
      needRefundFee: state.calculateRspData.needRefundFee ?? 0,
      refundAdjustmentFee: state.refundAdjustmentFee,
      owedRefundFee: state.owedRefundFee,
      realRefundFee: state.realRefundFee ?? 0,
    };
    let refundCheckReq: EmployeeBusAuthorization | undefined;
    if (this.isRefund) {
      const auditorList = await this.auditors();
      if (!auditorList) return;
      if (auditorList.length > 0) {
        refundCheckReq = await ChargeRefundAuditDialog.show({ chargeSheetId: state.detailData.id!, auditorList });
        if (!refundCheckReq) return;
      }
    }
    if ((await ChargeRefundPayPage.show({ chargePayData, refundCheckReq })) && !this.isDisposed) this.onRefunded();
  }

  /** Loads who may approve the refund. Undefined if that fails; the cashier is told why. */
  private async auditors(): Promise<RefundAuditorItem[] | undefined> {
    const { detailData, isWhole, selects, countInputItems } = this.innerState;
    const chargeForms = formsToRefund([...selects], countInputItems);
    try {
      const answers = await this.request.load("正在核对", () =>
        Promise.all([
          ChargeAgent.checkChargeRefundPreCheck(detailData.id!, { chargeForms }),
          ChargeAgent.getChargeRefundAuditorList(),
          ChargeAgent.getChargeInvoiceDetail(detailData.id!),
          OnlinePropertyConfigProvider.instance.getChargeConfig(false).catchIgnore(),
        ]),
      );
      if (!answers) return undefined;
      const [{ rows = [] } = {}, auditorList, sheetNow, config] = answers;
      if (isOn(config?.openWholeSheetOperateEnable) && !isWhole) {
        await this.endOutdated("诊所现在只能整单退费，请重新选择");
        return undefined;
      }
      if (this.isOutdated(sheetNow)) {
        await this.endOutdated("收费单刚刚有变化，请核对后重新选择");
        return undefined;
      }
      const executed = this.takeExecutions(sheetNow);
      const step = this.takeRestrictions(sheetNow);
      if (rows.length > 0) await showConfirmDialog("暂不能退费", obstaclesText(rows));
      else if (step !== undefined) await showConfirmDialog("暂不能退费", restrictionHint(step));
      else if (executed.length === 0) return auditorList;
      else await showConfirmDialog("暂不能退费", `${executed.join("、")}刚刚又有执行，请核对退费数量`);
    } catch (error) {
      await showConfirmDialog("暂不能退费", errorSummary(error));
    }
    return undefined;
  }

  /** The cashier has to choose anew, from the sheet as it is now. */
  private async endOutdated(reason: string): Promise<void> {
    await showConfirmDialog("暂不能退费", reason);
    this.onRefunded();
  }

  /**
   * Whether a colleague has taken or returned money since the dialog opened: he may have refunded the same. Or more was
   * ordered: then only all that was paid can be refunded.
   */
  private isOutdated({ status, chargeSheetSummary: now }: ChargeInvoiceDetailData): boolean {
    const { status: known, chargeSheetSummary: before } = this.innerState.detailData;
    return status !== known || now?.receivedFee !== before?.receivedFee || now?.refundedFee !== before?.refundedFee;
  }

  /** The pharmacy may have begun meanwhile. Answers the step that keeps one of the chosen lines from being refunded. */
  private takeRestrictions({ chargeForms = [] }: ChargeInvoiceDetailData): RefundRestrictionStatus | undefined {
    const { detailData, selects } = this.innerState;
    const steps = new Map(chargeForms.map(({ id, refundRestriction }) => [id, refundRestriction]));
    const chosen = detailData.chargeForms?.filter((form) => form.chargeFormItems?.some((item) => selects.has(item)));
    for (const form of detailData.chargeForms ?? []) Object.assign(form, { refundRestriction: steps.get(form.id) });
    this.update();
    return chosen?.find(({ refundRestriction }) => refundRestriction !== undefined)?.refundRestriction;
  }

  /** A nurse may have gone on while the cashier chose. Answers the names of the chosen lines on which she has. */
  private takeExecutions({ chargeForms = [] }: ChargeInvoiceDetailData): string[] {
    const { selects, countInputItems } = this.innerState;
    const known = new Map(chargeForms.flatMap(billedItems).map((item) => [item.id, item]));
    const changed = [...selects].filter((item) => executedOf(known.get(item.id) ?? {}) > executedOf(item));
    for (const item of changed) {
      const { executedUnitCount, composeChildren } = known.get(item.id)!;
      Object.assign(item, { executedUnitCount, composeChildren });
      const count = guessRefundUnitCount(item);
      countInputItems.set(item, count);
      if (count === 0) selects.delete(item);
    }
    if (changed.length > 0) this.recalculateForTap();
    return changed.map((item) => item.displayName);
  }
}

function obstaclesText(rows: readonly PreCheckItem[]): string {
  const namesOf = (isReturn: boolean) =>
    rows
      .filter(({ type }) => (type === PreCheckItemType.UNRETURNED) === isReturn)
      .map(({ name }) => name)
      .join("、");
  const [unreturned, unselected] = [namesOf(true), namesOf(false)];
  return [unreturned && `请先在药房完成退药：${unreturned}`, unselected && `医保结算的项目需要全部退费：${unselected}`]
    .filter(Boolean)
    .join("\n");
}
