/*
 * Edits to the fee and its discounts change the bill inside the state's detail, ask for a new
 * price and mark the sheet as changed. Payments and refunds open pages of the charge module
 * instead, and the registration is loaded again or left afterwards. Each request method sends an
 * event, and the handler decorated with that event does the work. Both directions of money go
 * through moveMoney, which takes the bill's lock, fetches the bill afresh and gives the lock back
 * at the end. Locks of colleagues flow the other way, from the lock object into the state.
 */
import { PatientOrderBusinessScene, PatientOrderLockType } from "@/base-business/online-message/patient-order-lock";
import { returnToList } from "@/base-ui/navigator/close-page-of";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { openLate } from "@/base-ui/toast/load-to-open";
import { Toast } from "@/base-ui/toast/toast";
import { actionEvent } from "@/bloc/bloc";
import { ChargeAgent } from "@/charge/data/charge-agent";
import { ChargeStatus } from "@/charge/data/charge-codes";
import type { ChargeInvoiceDetailData } from "@/charge/data/charge-records";
import type { PatientCardPromotion } from "@/charge/data/promotion-records";
import { SelectMemberInfo } from "@/charge/data/select-member-info";
import { sheetPages } from "@/charge/sheet/bloc/sheet-pages";
import { lockHintOf, lockOfOthers } from "@/charge/sheet/bloc/sheet-state";
import { cancelPayments } from "@/charge/utils/cancel-payments";
import { type PromotionChoice, updatePromotions } from "@/charge/utils/promotion-choices";
import { VisitLocks } from "@/data/patient-order/visit-locks";
import { URLProtocols } from "@/url-dispatcher/url-protocols";
import { RegistrationInvoiceType } from "../data/registration-codes";
import type { RegistrationDetail } from "../data/registration-records";
import { setFee } from "../data/sheet-fee";
import { RegistrationLineBloc } from "./registration-line-bloc";
import type { RegistrationSheetOptions } from "./registration-sheet-state";
import * as events from "./sheet-events";

const { chargeSheet: billLock, outpatientSheet: visitLock } = PatientOrderLockType;

/** The part of the registration for its fee, payments and refunds. */
export abstract class RegistrationFeeBloc extends RegistrationLineBloc {
  /**
   * Brings locks into the state. The visit's lock becomes a hint about the registration, while a
   * lock with another key is noted on the bill, if there is one.
   */
  protected readonly locks = new VisitLocks((key, lock) => {
    const { chargeSheet } = this.innerState.detail;
    // Just the first lock is used. With none, `held` is undefined, and the branches below empty
    // the hint or the list, so that nothing remains of a lock that was given back.
    const [held] = lockOfOthers(lock);
    if (key === visitLock)
      this.innerState.lockHint = held ? `${held.employeeName ?? "医生"}正在接诊，暂不能修改挂号` : "";
    else if (chargeSheet) chargeSheet.copyPatientOrderLocks = held ? [held] : [];
    this.update();
  });

  /**
   * The locks are disposed of together with the bloc, so they don't outlive the sheet.
   */
  constructor(protected readonly options: RegistrationSheetOptions) {
    super();
    this.addDisposable(this.locks);
  }

  /** Loads the registration again. */
  protected abstract reload(): Promise<void>;

  requestModifyRegistrationFee(fee: number): void {
    void this.dispatch(new events._EventModifyRegistrationFee(fee));
  }
  requestUpdateMemberCard(member: SelectMemberInfo): void {
    void this.dispatch(new events._EventUpdateMemberCard(member));
  }
  requestUpdatePromotions(choice: PromotionChoice): void {
    void this.dispatch(new events._EventUpdatePromotions(choice));
  }
  requestPatientCardPromotion(patientCardPromotions: PatientCardPromotion[]): void {
    void this.dispatch(new events._EventPatientCardPromotion(patientCardPromotions));
  }
  /**
   * Charging and refunding go through operate, which first checks that the bill may be changed.
   * The other requests are dispatched directly, and their handlers do their own checks.
   */
  requestChargeRegistrationFee(): void {
    void this.operate(new events._EventChargeRegistrationFee());
  }
  /** Refunds the fee. Before the visit, this also cancels the registration. */
  requestRefundedRegistrationFee(): void {
    void this.operate(new events._EventRefundedRegistrationFee());
  }
  requestCancelPayment(): void {
    void this.dispatch(new events._EventCancelPayment());
  }
  requestShowFeeDetail(): void {
    void this.dispatch(new events._EventShowFeeDetail());
  }
  requestHandleChargeAbnormal(isShebaoAbnormal: boolean): void {
    void this.dispatch(new events._EventHandleChargeAbnormal(isShebaoAbnormal));
  }

  // ------------------------------------------------------------ the fee

  @actionEvent(events._EventModifyRegistrationFee)
  protected async _mapEventModifyRegistrationFee({ fee }: events._EventModifyRegistrationFee): Promise<void> {
    const { innerState } = this;
    // Without a bill there is nothing to put the fee on, and with disabledEditCharge it must stay
    // as it is. The request is then dropped silently.
    if (!innerState.detail.chargeSheet || innerState.disabledEditCharge) return;
    // The receivable amount follows the fee until the new price arrives. If 20 with 15 receivable
    // is changed to 30, both become 30, and the fee card shows no discount calculated for the old
    // fee.
    innerState.pay = { ...innerState.pay, fee, receivable: fee };
    setFee(innerState.detail.chargeSheet, fee);
    this.requestCalculatePrice();
    this.changed();
  }

  /** Changes the discounts on the fee. */
  private changeOffers(change: (sheet: NonNullable<RegistrationDetail["chargeSheet"]>) => void): void {
    // The handlers for member card, promotions and patient cards share this, so the check and the
    // steps after a change are the same for all three.
    const { chargeSheet } = this.innerState.detail;
    if (!chargeSheet || this.innerState.disabledEditCharge) return;
    // Edits the bill in place. It has to come before the price is requested, or the calculation
    // would start from the old discounts.
    change(chargeSheet);
    this.requestCalculatePrice();
    this.changed();
  }

  @actionEvent(events._EventUpdateMemberCard)
  protected async _mapEventUpdateMemberCard({ member }: events._EventUpdateMemberCard): Promise<void> {
    this.changeOffers((sheet) => SelectMemberInfo.updateChargeDetail(sheet, member));
  }

  @actionEvent(events._EventUpdatePromotions)
  protected async _mapEventUpdatePromotions({ choice }: events._EventUpdatePromotions): Promise<void> {
    this.changeOffers((sheet) => updatePromotions(sheet, choice));
  }

  @actionEvent(events._EventPatientCardPromotion)
  protected async _mapEventPatientCardPromotion(event: events._EventPatientCardPromotion): Promise<void> {
    const { patientCardPromotions } = event;
    // Replaces the whole list of cards; the former one is not merged in.
    this.changeOffers((sheet) => Object.assign(sheet, { patientCardPromotions }));
  }

  // ------------------------------------------------------------ money

  /** Runs an operation on the bill. If the bill is locked, tells why instead. */
  private async operate(event: events._EventChargeRegistrationFee): Promise<void> {
    const { chargeSheet } = this.innerState.detail;
    if (!chargeSheet) return;
    // Only here does the event reach its handler, so the handlers for charging and refunding can
    // count on a bill that was editable at the tap.
    if (chargeSheet.canEditChargeSheet) return this.dispatch(event);
    // The bill's own reason goes before the hint about a lock. If neither has a text, nothing is
    // shown.
    const reason = (chargeSheet.isDisabledOperate && chargeSheet.disabledOperateReason) || lockHintOf(chargeSheet);
    if (reason) void Toast.show(reason, { warning: true });
  }

  @actionEvent(events._EventChargeRegistrationFee)
  protected async _mapEventChargeRegistrationFee(): Promise<void> {
    const { detail } = this.innerState;
    // The bill exists, because operate returns early without one. Missing forms count as none,
    // which leads to the payment here and not to the visit's bill.
    const { id, isClosed, chargeForms = [] } = detail.chargeSheet!;
    // after the visit, the fee is part of the visit's bill; a closed bill can be opened again there
    if (chargeForms.length > 1 || isClosed)
      await KIVNavigator.navigateToPage(`${URLProtocols.CHARGE_SHEET}?chargeId=${id}`);
    else if (!(await this.charge(detail))) return;
    // Reached after the visit's bill was shown, whatever was done there, since that page's result
    // isn't read. A payment that was given up has returned above and costs no reload.
    await this.reload();
  }

  /** Takes the payment, unless a colleague just did. Answers whether money was moved. */
  protected charge({ chargeSheet }: RegistrationDetail): Promise<boolean> {
    return this.moveMoney(PatientOrderBusinessScene.CHARGE_SHEET_PAY, chargeSheet, async (sheet) => {
      // This bill was fetched after the lock was requested, so a payment by a colleague shows
      // here. Answering true makes the caller reload, and the sheet then shows the fee as paid
      // instead of taking it twice.
      if (sheet.status === ChargeStatus.charged) return true;
      const { needPayFee = 0, totalFee = 0, draftAdjustmentFee = 0 } = sheet.chargeSheetSummary ?? {};
      const chargePayData = {
        chargeInvoiceDetailData: sheet,
        selects: sheet.chargeForms?.flatMap((one) => one.chargeFormItems ?? []) ?? [],
        receivableFee: needPayFee,
        totalFee,
        adjustmentFee: draftAdjustmentFee,
        ...(sheet.promotions && { promotions: sheet.promotions }),
        ...(sheet.memberId && { memberId: sheet.memberId }),
      };
      return sheetPages.pay({ chargePayData });
    });
  }

  @actionEvent(events._EventRefundedRegistrationFee)
  protected async _mapEventRefundedRegistrationFee(): Promise<void> {
    const { chargeSheet } = this.innerState.detail;
    const { CHARGE_SHEET_REFUND } = PatientOrderBusinessScene;
    const isRefunded = await this.moveMoney(CHARGE_SHEET_REFUND, chargeSheet, (detailData) =>
      sheetPages.refund({ detailData, isFee: true }),
    );
    if (!isRefunded) return;
    // In a dialog the sheet stays open and needs the new state. Otherwise the user goes back to
    // the list of registrations, and a reload would be of no use.
    if (this.options.type === RegistrationInvoiceType.dialog) await this.reload();
    else await returnToList(this, URLProtocols.REGISTRATION_TAB);
  }

  /** Opens a page for a payment or refund. The bill is locked meanwhile. */
  private async moveMoney(
    scene: PatientOrderBusinessScene,
    { id: sheetId, patientOrderId }: Pick<ChargeInvoiceDetailData, "id" | "patientOrderId"> = {},
    open: (sheet: Awaited<ReturnType<typeof ChargeAgent.getChargeInvoiceDetail>>) => Promise<unknown>,
  ): Promise<boolean> {
    // The default of an empty object lets callers pass a missing bill. It ends here with false, as
    // if the user had given up.
    if (!sheetId) return false;
    const sheet = await this.lookUp("正在打开", async () => {
      if (patientOrderId) {
        // Must come before take, which is told the kind of lock and the scene but not the visit it
        // is for. Without a patientOrderId the bill opens with no lock.
        await this.locks.follow(patientOrderId);
        await this.locks.take(billLock, scene);
      }
      // Fetched last, because a bill read before the lock was held could be changed by a colleague
      // in between. The copy in the state may be older still, so only its ids are used.
      return ChargeAgent.getChargeInvoiceDetail(sheetId);
    });
    try {
      return !!sheet && !!(await open(sheet));
    } finally {
      // Runs after success, after a page closed without a result and after an error, so that
      // colleagues aren't kept out of the bill.
      this.locks.release(billLock);
    }
  }

  @actionEvent(events._EventShowFeeDetail)
  protected async _mapEventShowFeeDetail(): Promise<void> {
    const { detail, canSeeModifyPayMode: isCanSeeModifyPayMode, dataPermission } = this.innerState;
    const payModeTypeStr = dataPermission?.registrationModifyPayModeTypeStr;
    // a tap beside the dialog closes it without a result, so remember the change here
    let isChanged = false;
    const onChange = () => {
      isChanged = true;
    };
    // The import inside the function loads the code of the dialog when it is first needed.
    await openLate(
      () => import("./registration-fee-detail-view"),
      ({ RegistrationFeeDetailView }) =>
        RegistrationFeeDetailView.show({ detail, isCanSeeModifyPayMode, payModeTypeStr, onChange }),
    );
    if (isChanged) await this.reload();
  }

  @actionEvent(events._EventCancelPayment)
  protected async _mapEventCancelPayment(): Promise<void> {
    const { id } = this.innerState.detail.chargeSheet!;
    // Declining leaves the pending payment alone and skips the reload.
    if (!(await this.confirms("取消支付？", "付款人将不能继续支付这笔费用", "取消支付", "返回"))) return;
    await this.step("正在取消", () => cancelPayments(id!));
    await this.reload();
  }

  /** Finds out whether it was a payment or a refund by the social insurance that has failed. */
  protected async getShebaoSettlementExceptionList(): Promise<void> {
    const { chargeSheet } = this.innerState.detail;
    // Only a bill marked as abnormal is worth the request. For others the method ends before
    // anything is fetched or redrawn.
    if (!chargeSheet?.isSheBaoAbnormal || !chargeSheet.id) return;
    const list = ChargeAgent.getChargeSettlementExceptionList(chargeSheet.id);
    this.innerState.settlementExceptionList = await list.catchIgnore();
    this.update();
  }

  @actionEvent(events._EventHandleChargeAbnormal)
  protected async _mapEventHandleChargeAbnormal(event: events._EventHandleChargeAbnormal): Promise<void> {
    const chargeSheetId = this.innerState.detail.chargeSheet!.id!;
    const { isShebaoAbnormal } = event;
    // The registration is loaded again only if the page answers that something has changed;
    // closing it without a result keeps the sheet as it is.
    if (await sheetPages.abnormalPayments({ chargeSheetId, isShebaoAbnormal })) await this.reload();
  }
}
