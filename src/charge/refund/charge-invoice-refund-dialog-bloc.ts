/*
 * Holds the state of a refund dialog: which lines of a paid sheet are refunded, how much of each,
 * and what that comes to. Each request becomes an event whose handler changes the state and then
 * triggers a calculation, and the result returns as an event of its own. Messages about the sheet
 * raise what can be refunded while the dialog is open. Submitting checks the sheet once more, asks
 * for an approval if one is needed, and opens the page that pays the money back.
 */
import { catchError, filter, from, map, type Observable, of, Subject, switchMap } from "rxjs";
import { errorSummary } from "@/base-business/error-text";
import { onlineMessageManager } from "@/base-business/online-message/online-message-manager";
import { showConfirmDialog } from "@/base-ui/dialog/confirm-dialog";
import { focusedInput } from "@/base-ui/text-input/focused-input";
import { OneRequest } from "@/base-ui/toast/one-request";
import { Toast } from "@/base-ui/toast/toast";
import { actionEvent } from "@/bloc/bloc";
import { newsOf } from "@/bloc/page-news";
import { WorkingStateBloc } from "@/bloc/working-state-bloc";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { subtract } from "@/data/goods/quantities";
import { isRefused } from "@/net/refusal";
import type { EmployeeBusAuthorization } from "@/user-center/business-auth";
import { ChargeAgent } from "../data/charge-agent";
import { ChargeCalculateRspData } from "../data/charge-calculation";
import { ChargeCalculatePayType, ChargeFormItemStatus, ChargeStatus, PreCheckItemType } from "../data/charge-codes";
import type { ChargeForm, ChargeFormItem, ChargeInvoiceDetailData } from "../data/charge-records";
import { herbsFor } from "../data/form-preparer";
import type { ChargeRefundData, RefundAuditorItem } from "../data/payment/payment-records";
import { isHerb } from "../utils/processing";
import { ChargeRefundAuditDialog } from "./charge-refund-audit-dialog";
import { ChargeRefundPayPage } from "./charge-refund-pay-page";
import { changeSince, executionHint, faultOf, obstacleIn, readChecks, takeExecutions } from "./refund-checks";
import * as events from "./refund-events";
import {
  billedItems,
  executedOf,
  formsToRefund,
  guessRefundUnitCount,
  isFormula,
  mostOf,
  refundableItems,
} from "./refund-lines";
import { State } from "./refund-state";

/** Whether the patient keeps some doses of a herb. */
const isPart = ({ canRefund, doseCount = 0, __allCanRefundDoseCount: all = 0 }: ChargeFormItem) =>
  canRefund && doseCount < all;

/**
 * Compares what can be refunded with what was billed: 5 refundable doses of 7 are less, and so is
 * a refundable amount that differs from `unitCount`. It needs the billed `doseCount`, which
 * `offer` overwrites on the dialog's own lines.
 */
const isLess = ({ canRefundDoseCount = 0, doseCount = 1, unitCount, ...item }: ChargeFormItem): boolean =>
  canRefundDoseCount < doseCount || mostOf(item) !== unitCount;

/**
 * A line that can't be refunded counts as handed out unless it was refunded already. For a partly
 * refunded line the counts alone prove nothing, so that case is left to `isUnclear`.
 */
function isHandedOut(item: ChargeFormItem): boolean {
  if (item.status === ChargeFormItemStatus.refunded) return false;
  return !item.canRefund || (item.status === ChargeFormItemStatus.charged && isLess(item));
}

/** Of what is missing, a part was refunded before. Only the service knows whether the patient has the rest. */
const isUnclear = (item: ChargeFormItem): boolean =>
  item.status === ChargeFormItemStatus.partRefund && item.canRefund && isLess(item);

/** Whether more of the line can be refunded by now than was offered. */
const isMore = (now: ChargeFormItem | undefined, offered: ChargeFormItem): boolean =>
  !!now?.canRefund &&
  (mostOf(now) > mostOf(offered) ||
    (now.canRefundDoseCount ?? 0) > (offered.__allCanRefundDoseCount ?? 0) ||
    executedOf(now) < executedOf(offered));

/** Chooses what is refunded of a paid sheet. It works on a copy of the sheet. */
export class ChargeInvoiceRefundDialogBloc extends WorkingStateBloc<State> {
  /**
   * The line objects of the copied sheet are the keys of `selects`, `countInputItems` and
   * `handedOut`. They have to be changed in place, because a replaced object would lose its
   * selection and its count.
   */
  protected readonly innerState: State;
  private readonly _chargeCalculateTrigger = new Subject<void>();
  private readonly request = new OneRequest(this);

  constructor(
    detailData: ChargeInvoiceDetailData,
    enableWholeChargeRefund: boolean,
    private readonly onRefunded: () => void,
  ) {
    super();
    // A partly paid sheet can only be refunded completely, whatever the caller asks for.
    const isWhole = enableWholeChargeRefund || detailData.status === ChargeStatus.partCharged;
    this.innerState = new State(JsonMapper.copy(detailData), isWhole);
    // `switchMap` drops the reply to an earlier choice, so a slow answer can't overwrite a newer
    // total. The subscription comes before the first event, because a `Subject` keeps nothing for
    // those who subscribe later.
    const outcomes = this._chargeCalculateTrigger.pipe(switchMap(() => this.calculate()));
    this.addDisposable(outcomes.subscribe((event) => void this.dispatch(event)));
    const messages = onlineMessageManager.chargeMsgObserver;
    // A message only says that something happened, so the sheet is loaded again. If that brings
    // nothing, the dialog goes on with what it has.
    const news = newsOf(messages.pipe(filter(({ chargeSheetId }) => chargeSheetId === detailData.id))).pipe(
      switchMap(() => ChargeAgent.getChargeInvoiceDetail(detailData.id!).catchIgnore()),
    );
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
  /**
   * Only starts the calculation, with the present choice and without publishing the state first.
   */
  requestReCalculatePrice(): void {
    this._chargeCalculateTrigger.next();
  }
  requestSubmit(): void {
    void this.dispatch(new events._EventSubmit());
  }

  // ------------------------------------------------------------ the choice

  @actionEvent(events._EventInit)
  protected _mapEventInit(): void {
    const { billed, innerState } = this;
    const { detailData, handedOut } = innerState;
    // Judged before `offer`, which changes the dose counts that this test compares.
    for (const item of billed) if (isHandedOut(item)) handedOut.add(item);
    // Not awaited, so the dialog doesn't wait for the service. If the answer changes anything, it
    // starts a calculation of its own.
    void this.findHandedOut(billed);
    this.offer(refundableItems(detailData.chargeForms));
    this.recalculate();
  }

  /** Suggests how much of these lines is refunded. Where there is nothing to choose, they are chosen. */
  private offer(items: readonly ChargeFormItem[]): void {
    const { detailData, countInputItems, isWhole, obstacle, selects } = this.innerState;
    for (const item of items) {
      countInputItems.set(item, guessRefundUnitCount(item));
      // Remembers the upper limit, because the two other dose counts go down when the cashier
      // refunds fewer doses. With a limit of 7 and a `doseCount` of 5, `isPart` knows that some
      // doses stay.
      item.__allCanRefundDoseCount = item.canRefundDoseCount;
      item.doseCount = item.canRefundDoseCount;
    }
    // Looks at the whole sheet and not just at `items`, since after a return only the changed
    // lines are passed in.
    const all = refundableItems(detailData.chargeForms);
    // A whole refund selects everything unless there is an obstacle. Otherwise lines are only
    // selected for the cashier if there is exactly one.
    if (isWhole ? obstacle : all.length !== 1) return;
    for (const item of all) if (countInputItems.get(item)) selects.add(item);
  }

  /** While the cashier waits, the pharmacy may take medicines back, and a nurse may undo what was noted as carried out. */
  private takeReturns({ chargeForms = [] }: ChargeInvoiceDetailData): void {
    const { handedOut, selects } = this.innerState;
    // The loaded sheet has objects of its own, so its lines are matched by id.
    const now = new Map(chargeForms.flatMap(billedItems).map((item) => [item.id, item]));
    // Only lines of which more can be refunded are taken over. A change in the other direction is
    // left to the checks on submitting.
    const returned = this.billed.filter((item) => isMore(now.get(item.id), item));
    if (returned.length === 0) return;
    // Has to happen before the loop and `offer`, which overwrite the counts that are remembered
    // here.
    const entered = returned.map((item) => this.entered(item));
    for (const item of returned) {
      const known = now.get(item.id)!;
      const { canRefundUnitCount, canRefundDoseCount, canRefundDeductCount, executedUnitCount, composeChildren } =
        known;
      const refundable = { canRefundUnitCount, canRefundDoseCount, canRefundDeductCount };
      Object.assign(item, refundable, { executedUnitCount, composeChildren });
      // Asks the loaded line and not `item`, whose `doseCount` no longer tells how many doses were
      // billed.
      if (!isHandedOut(known)) handedOut.delete(item);
    }
    // Passes the loaded lines for the same reason. The answer is matched to the dialog's lines by
    // id.
    void this.findHandedOut(returned.map(({ id }) => now.get(id)!));
    this.offer(returned);
    // Runs after `offer`, so that the cashier's own numbers replace the new suggestions.
    for (const keep of entered) keep();
    // Without a selected line among them the total can't have changed, so showing the new limits
    // is enough.
    if (returned.some((item) => selects.has(item))) this.recalculate();
    else this.update();
  }

  /** How much the cashier wants to refund of a line, if he has chosen that. The answer enters it again. */
  private entered(item: ChargeFormItem): () => void {
    // The values are read now and written later. If the cashier entered 4 of 10 and 15 can be
    // refunded after a return, the line shows 4 again, with the new limit.
    const { countInputItems, isWhole, selects } = this.innerState;
    const { doseCount } = item;
    const count = countInputItems.get(item);
    // A line counts as chosen if it is selected, if some of its doses stay, or if its count
    // differs from the suggestion.
    const isChosen = selects.has(item) || isPart(item) || count !== guessRefundUnitCount(item);
    // Untouched lines get a function that does nothing, so the new suggestion stands for them.
    if (isWhole || !isChosen || count === undefined) return () => {};
    return () => {
      countInputItems.set(item, count);
      Object.assign(item, { doseCount, canRefundDoseCount: doseCount });
    };
  }

  private get billed(): ChargeFormItem[] {
    return this.innerState.detailData.chargeForms?.flatMap(billedItems) ?? [];
  }

  /** Asks which of these lines, as the service knows them, the patient still has. */
  private async findHandedOut(items: readonly ChargeFormItem[]): Promise<void> {
    const { detailData, handedOut, isWhole } = this.innerState;
    // In a whole refund there is nothing to choose between, so the service isn't asked.
    const unclear = isWhole ? [] : items.filter(isUnclear);
    if (unclear.length === 0) return;
    const chargeForms = formsToRefund(unclear, new Map());
    // A failed check counts as an answer without rows: no line is marked, and the dialog goes on.
    const { rows = [] } =
      (await ChargeAgent.checkChargeRefundPreCheck(detailData.id!, { chargeForms }).catchIgnore()) ?? {};
    const names = rows.filter(({ type }) => type === PreCheckItemType.UNRETURNED).map((row) => row.chargeFormItemId);
    const found = this.billed.filter(({ id }) => names.includes(id));
    // The dialog may have been closed during the request.
    if (found.length === 0 || this.isDisposed) return;
    for (const item of found) handedOut.add(item);
    // Processing fees that were selected by then may have to go, because more herbs are now known
    // to be handed out.
    this.keepProcessing();
    this.recalculate();
  }

  @actionEvent(events._EventToggleItemSelect)
  protected _mapEventToggleItemSelect({ item }: events._EventToggleItemSelect): void {
    const { selects, isWhole, detailData } = this.innerState;
    // Finds the form and also serves as a check: a line that can't be refunded belongs to no form
    // here, and the tap is ignored.
    const form = detailData.chargeForms?.find((one) => refundableItems([one]).includes(item));
    if (isWhole || !form) return;
    // `delete` tells whether the line was selected, so one call both removes it and decides
    // whether to add it.
    if (!selects.delete(item)) selects.add(item);
    if (isHerb(item)) this.keepDosesAlike(form, selects.has(item));
    this.recalculateForTap();
  }

  /** Doses that stay keep all their herbs, so if only some doses of a formula are refunded, then of every herb. */
  private keepDosesAlike(formula: ChargeForm, isRefunded: boolean): void {
    // While all doses are refunded, herbs can be chosen one by one. Once some doses stay, the
    // other herbs follow the one that was tapped.
    if (!isFormula(formula) || !billedItems(formula).some(isPart)) return;
    for (const herb of refundableItems([formula]).filter(isHerb))
      this.innerState.selects[isRefunded ? "add" : "delete"](herb);
  }

  /** Selects all lines of the forms, or none if the first one is selected. */
  @actionEvent(events._EventToggleChargeFormSelect)
  protected _mapEventToggleChargeFormSelect({ chargeForms }: events._EventToggleChargeFormSelect): void {
    const { innerState: state } = this;
    if (state.isWhole) return;
    // Has to be read before the loop, which changes the selection it depends on.
    const isBegun = state.isChargeFormSelected(chargeForms);
    // When selecting, lines with a count of 0 are passed over, since there is nothing of them to
    // refund.
    for (const item of refundableItems(chargeForms)) {
      if (isBegun) state.selects.delete(item);
      else if (state.countInputItems.get(item)) state.selects.add(item);
    }
    // Selecting a whole form would bring in its processing fees too, so they are taken out again
    // here. A tap on a single line skips this step, which leaves such a fee selectable.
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
      // Only the other lines are deselected, and the herbs keep their selection.
      for (const item of billedItems(form)) if (!isHerb(item)) selects.delete(item);
    }
  }

  @actionEvent(events._EventUpdateItemInputCount)
  protected _mapEventUpdateItemCount({ item, count = 0 }: events._EventUpdateItemInputCount): void {
    // An emptied input counts as 0, and 9 entered for a line with at most 6 becomes 6. The input
    // keeps the focus, because the cashier may still be typing.
    this.innerState.countInputItems.set(item, Math.min(count, mostOf(item)));
    this.recalculate();
  }

  /** Changes how many doses of a formula are refunded, because herbs are only refunded by the dose. */
  @actionEvent(events._EventModifyAllDoseCount)
  protected _mapEventModifyAllDoseCount({ chargeForm, value }: events._EventModifyAllDoseCount): void {
    // Keeps the number between 1 and what the formula allows: with 5 refundable doses, 0 becomes 1
    // and 9 becomes 5.
    const doseCount = Math.min(Math.max(1, value), chargeForm.currentCanRefundDoseCount);
    if (chargeForm.usageInfo) chargeForm.usageInfo.doseCount__ = doseCount;
    for (const item of billedItems(chargeForm)) {
      // the patient may have returned fewer doses of this herb than of others
      const doses = Math.min(doseCount, item.__allCanRefundDoseCount ?? doseCount);
      if (item.canRefund) Object.assign(item, { doseCount: doses, canRefundDoseCount: doses });
    }
    // Comes after the new dose counts, because `keepDosesAlike` looks at them. If one herb is
    // selected, all refundable ones become selected.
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
    // Shows the choice at once, without waiting for the new total.
    this.update();
    this._chargeCalculateTrigger.next();
  }

  private calculate(): Observable<events._EventUpdateCalculatePrice> {
    const { detailData: sheet, selects, countInputItems, refundAdjustmentFee, obstacle } = this.innerState;
    // Wraps an amount that is known without the service like a reply, so the handler treats both
    // alike.
    const done = (needRefundFee: number) =>
      of(
        new events._EventUpdateCalculatePrice({ rsp: Object.assign(new ChargeCalculateRspData(), { needRefundFee }) }),
      );
    if (obstacle) return done(0);
    // a partly paid sheet is refunded completely
    const { receivedFee, owedRefundFee } = sheet.chargeSheetSummary ?? {};
    // The total is what was received less what is still owed as a refund: 100 received and 30 owed
    // give 70. The selection plays no part.
    if (sheet.status === ChargeStatus.partCharged) return done(subtract(receivedFee, owedRefundFee));
    // An adjustment without any selected line still needs a calculation.
    if (selects.size === 0 && refundAdjustmentFee === 0) return done(0);
    // Marks the total as unsettled, which also holds back submitting until an outcome arrives.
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
    // The error is caught inside the inner stream. If it reached the outer one, the first failure
    // would end the subscription, and later choices would never be calculated.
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
    // The start of a calculation and a failure have no reply, so the previous total stays in
    // place.
    if (rsp) {
      state.calculateRspData = rsp;
      // Read after the reply is stored, so that the total reflects it.
      state.realRefundFee = state.totalRefundFee;
    }
    // Both fields are written each time, so a new attempt also clears the error of the one before.
    Object.assign(state, { calculatingRefund: calculating, calculateRefundFailed: error });
    this.update();
    // such as the order to an outside pharmacy, which somebody has paid since the dialog opened
    if (isRefused(error)) await this.endOutdated(errorSummary(error));
  }

  @actionEvent(events._EventUpdateRealRefundFee)
  protected _mapEventUpdateRealRefundFee({ fee }: events._EventUpdateRealRefundFee): void {
    // Needs no calculation, because the typed fee isn't among the values that are sent for one.
    this.innerState.realRefundFee = fee;
    this.update();
  }

  // ------------------------------------------------------------ refunding

  @actionEvent(events._EventSubmit)
  protected async _mapEventSubmit(): Promise<void> {
    const { innerState: state } = this;
    // The total on screen may still belong to an earlier choice, so the tap has no effect.
    if (state.calculatingRefund) return;
    const fault = faultOf(state);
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
    // Stays undefined if nobody has to approve, and is passed to the payment page like that.
    let refundCheckReq: EmployeeBusAuthorization | undefined;
    if (state.isRefund) {
      const auditorList = await this.auditors();
      // Undefined stops the refund, whereas an empty list means that no approval is needed.
      if (!auditorList) return;
      if (auditorList.length > 0) {
        refundCheckReq = await ChargeRefundAuditDialog.show({ chargeSheetId: state.detailData.id!, auditorList });
        // The approval dialog ended without an approval, so nothing is paid back.
        if (!refundCheckReq) return;
      }
    }
    // The owner is only told if the payment page reports success and the dialog still exists.
    if ((await ChargeRefundPayPage.show({ chargePayData, refundCheckReq })) && !this.isDisposed) this.onRefunded();
  }

  /** Finds out who may approve the refund. Undefined if it can't be made; the cashier is told why. */
  private async auditors(): Promise<RefundAuditorItem[] | undefined> {
    const { innerState: state } = this;
    try {
      const checks = await this.request.load("正在核对", () => readChecks(state));
      if (!checks) return undefined;
      // Comes first, because the other checks are of no use for a choice that was made on an
      // outdated sheet.
      const change = changeSince(state, checks);
      if (change) {
        await this.endOutdated(change);
        return undefined;
      }
      // Worded from the selection as it was submitted, before `takeExecutions` gets the state.
      const executed = executionHint(state.selects, checks.sheet);
      takeExecutions(state, checks);
      // The total is calculated anew, and the method answers undefined below, so the cashier sees
      // the changed numbers and has to submit again.
      if (executed) this.recalculateForTap();
      const obstacle = obstacleIn(state, checks);
      this.update();
      // An obstacle is reported before a hint about executions. Only when there is neither does
      // the method answer with the auditors.
      if (obstacle) await showConfirmDialog("暂不能退费", obstacle);
      else if (!executed) return checks.auditors;
      else await showConfirmDialog("暂不能退费", executed);
    } catch (error) {
      // A failed request ends like any other reason: the cashier reads it, and the refund stops.
      await showConfirmDialog("暂不能退费", errorSummary(error));
    }
    return undefined;
  }

  /** The cashier has to choose anew, from the sheet as it is now. */
  private async endOutdated(reason: string): Promise<void> {
    // Waits until the message is closed, because the owner may remove the dialog after the next
    // call.
    await showConfirmDialog("暂不能退费", reason);
    // The same callback as after a refund, although none was made, so the owner must not take it
    // as proof of one.
    this.onRefunded();
  }
}
