/*
 * Carries out what moves money on a sheet, and what brings a sheet back to charging or puts it
 * aside. Charges, refunds and repayments pass through moveMoney, which holds the bill's lock while
 * the page is open and loads the sheet again if the page reports success. Reopening and saving go
 * through the inherited once, which is also given a way to look up whether the service already has
 * the result. Subclasses supply reload and show, and can adapt payKind and isReadyToCharge.
 */
import { errorSummary } from "@/base-business/error-text";
import { PatientOrderBusinessScene, PatientOrderLockType } from "@/base-business/online-message/patient-order-lock";
import { DialogIndex, showConfirmDialog, showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import { Toast } from "@/base-ui/toast/toast";
import { actionEvent } from "@/bloc/bloc";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { VisitLocks } from "@/data/patient-order/visit-locks";
import { delivered } from "@/net/refusal";
import { ChargeAgent } from "../../data/charge-agent";
import { ChargeStatus } from "../../data/charge-codes";
import type { ChargeInvoiceDetailData } from "../../data/charge-records";
import type { ChargePayData } from "../../data/payment/payment-records";
import { cancelPayments } from "../../utils/cancel-payments";
import { isPatientBound, pushChargeOrder } from "../../utils/charge-ui-utils";
import { checkDeliveryAndDecoctionForCharge } from "../../utils/delivery";
import { ChargeDetailsBloc } from "./charge-details-bloc";
import * as events from "./sheet-events";
import { sheetPages as pages } from "./sheet-pages";
import { chargesTheSame, judgeHasNeedRefund } from "./sheet-rules";
import { lockOfOthers } from "./sheet-state";

/**
 * The same scene serves for charging and for repaying debts; refunds have their own.
 */
const { CHARGE_SHEET_PAY, CHARGE_SHEET_REFUND } = PatientOrderBusinessScene;

/** The part of the sheet for payments and refunds. */
export abstract class ChargeMoneyBloc extends ChargeDetailsBloc {
  /**
   * Listens for changes of locks on the visit. Only the lock of the charge sheet matters here, and
   * before a sheet is loaded there is nothing to put it on. What lockOfOthers makes of it is
   * stored on the sheet, where the view can read it.
   */
  protected readonly locks = new VisitLocks((key, lock) => {
    if (key !== PatientOrderLockType.chargeSheet || !this.innerState.detailData) return;
    this.sheet.copyPatientOrderLocks = lockOfOthers(lock);
    this.update();
  });

  constructor() {
    super();
    // Hands the locks to the bloc, so that they are disposed of together with it.
    this.addDisposable(this.locks);
  }

  requestCharge(): void {
    void this.operate(new events._EventChargeTap(), true);
  }
  requestRefund(): void {
    void this.operate(new events._EventRefundTap());
  }
  /** Asks which debts the patient repays, on this sheet and others. */
  requestRePayment(): void {
    void this.operate(new events._EventRePayment());
  }
  /** Cancels a payment that still waits for the payer. */
  requestCancelPayment(): void {
    // Dispatched directly, unlike the requests that start a payment; the handler asks for
    // confirmation itself.
    void this.dispatch(new events._EventCancelPayment());
  }
  /** Charges a refunded sheet anew. */
  requestReCharge(): void {
    void this.operate(new events._EventReChargeTap());
  }
  requestReOpenToCharge(): void {
    void this.operate(new events._EventReOpenToCharge());
  }
  requestSendChargeInvoice(): void {
    void this.operate(new events._EventSendChargeInvoice(), true);
  }
  /** Puts a sale on hold. */
  requestSavePendingOrder(): void {
    void this.operate(new events._EventSavePendingOrder(), true);
  }
  requestHandleChargeAbnormal(isShebaoAbnormal: boolean): void {
    void this.dispatch(new events._EventHandleChargeAbnormal(isShebaoAbnormal));
  }
  requestShowDiscountSummaryDetail(): void {
    void this.dispatch(new events._EventShowDiscountSummaryDetail());
  }

  /** Loads the sheet again. Unsaved changes are lost. */
  protected abstract reload(): Promise<void>;

  /** Shows the sheet as the service has it now. */
  protected abstract show(sheet: ChargeInvoiceDetailData): void;

  // ------------------------------------------------------------ charging

  @actionEvent(events._EventChargeTap)
  protected async _mapEventChargeTap(): Promise<void> {
    const { innerState } = this;
    // Comes first because the amounts handed to the pay page are read from the summary further
    // down.
    if (!(await this.hasPrices())) return;
    // Read after the wait for prices, so that a sheet replaced meanwhile is not the one that gets
    // charged.
    const { sheet } = this;
    // A partly charged sheet may have no selected lines left and still have an amount to pay, so
    // it passes the check for an empty selection.
    const hasPartedPaid = sheet.status === ChargeStatus.partCharged;
    const selects = innerState.selectedChargeItems.values().flat();
    if (selects.length === 0 && !hasPartedPaid) {
      void Toast.show("请选择收费项目", { warning: true });
      return;
    }
    if (!(await this.isReadyToCharge())) return;
    const { needPayFee, totalFee, draftAdjustmentFee } = sheet.chargeSheetSummary ?? {};
    // The page gets a copy of the sheet to work on, while selects still holds the lines of this
    // one. Missing amounts count as 0, and promotions and the member are left out when the sheet
    // has none.
    const chargePayData = {
      ...this.payKind,
      chargeInvoiceDetailData: JsonMapper.copy(sheet),
      selects,
      receivableFee: needPayFee ?? 0,
      totalFee: totalFee ?? 0,
      adjustmentFee: draftAdjustmentFee ?? 0,
      ...(sheet.promotions && { promotions: sheet.promotions }),
      ...(sheet.memberId && { memberId: sheet.memberId }),
    };
    await this.moveMoney(CHARGE_SHEET_PAY, () => pages.pay({ chargePayData }));
    // Runs even if the pay page was closed without paying, because moveMoney doesn't tell. The
    // method decides by the status of the sheet as it is then.
    await this.payOutsidePharmacies();
  }

  /** The kind of payment, which decides the request to use. */
  protected get payKind(): Pick<ChargePayData, "reCharge" | "directCharge"> {
    // The flag is set when a refunded sheet is charged anew; the double negation turns a missing
    // one into false.
    return { reCharge: !!this.sheet.reCharge__ };
  }

  /** After the patient has paid, the clinic pays outside pharmacies, which only then send the medicines. */
  private async payOutsidePharmacies(): Promise<void> {
    // Reads the sheet anew, since a successful payment has loaded it again.
    const { status, chargeForms = [] } = this.sheet;
    // An empty list in flatMap drops the form. Of three forms, one flagged 1 with order A, one
    // flagged 0 with order B and one flagged 1 without an order, only A remains.
    const orderIds = chargeForms.flatMap((form) => (form.isAirPharmacyNeedPaid === 1 && form.airPharmacyOrderId) || []);
    // A sheet that is only partly charged doesn't lead to this payment yet.
    if (this.isDisposed || status !== ChargeStatus.charged || orderIds.length === 0) return;
    if (await pages.payAirPharmacy({ orderIds })) await this.reload();
  }

  /** Whether everything needed for charging is there. If not, tells the cashier what is missing. */
  protected async isReadyToCharge(): Promise<boolean> {
    const { sheet } = this;
    // The stock page opens only if delivery and decoction are in order. Closing it without an
    // answer counts as not ready.
    return checkDeliveryAndDecoctionForCharge(sheet) && !!(await pages.stockCheck({ detailData: sheet }));
  }

  /** Opens a page for a payment or refund. The bill is locked meanwhile, and loaded again if money was moved. */
  private async moveMoney(scene: PatientOrderBusinessScene, open: () => Promise<unknown>): Promise<void> {
    // Refuses before taking the lock: the amounts on an outdated sheet may no longer be those of
    // the service.
    if (this.innerState.isOutdated) {
      void Toast.show("收费单已在别处修改，请先刷新", { warning: true });
      return;
    }
    const { chargeSheet } = PatientOrderLockType;
    // Taking the lock can end in two ways without a page. A false answer returns quietly, while an
    // error is explained in a dialog. Neither reaches the release below, as nothing is held yet.
    try {
      // a second tap must not open a second payment beside the first
      if (!(await this.slowStep.complete("正在打开", () => this.locks.take(chargeSheet, scene)))) return;
    } catch (error) {
      await showConfirmDialog("暂不能操作", errorSummary(error));
      return;
    }
    try {
      // The lock is still held while the sheet loads again, so it isn't given back before the new
      // state is here.
      if (await open()) await this.reload();
    } finally {
      // Runs after success, after a closed page and after an error alike. Otherwise the bill would
      // stay locked for others.
      this.locks.release(chargeSheet);
    }
  }

  // ------------------------------------------------------------ refunds and debts

  @actionEvent(events._EventRefundTap)
  protected async _mapEventRefundTap(): Promise<void> {
    if (!judgeHasNeedRefund(this.sheet)) {
      void Toast.show("没有可退费的项目，已发的药品请先退药", { warning: true });
      return;
    }
    // Like the pay page, the refund page works on a copy. It is also told whether the sheet can
    // only be refunded as a whole.
    const options = {
      detailData: JsonMapper.copy(this.sheet),
      enableWholeChargeRefund: this.innerState.isWholeSheetOnly,
    };
    await this.moveMoney(CHARGE_SHEET_REFUND, () => pages.refund(options));
  }

  @actionEvent(events._EventRePayment)
  protected async _mapEventRePayment(): Promise<void> {
    // Falls back to the id inside the patient record if the sheet has no patientId of its own.
    // Without a patient or a saved sheet there is no debt to look up.
    const { id: chargeSheetId, patient, patientId = patient?.id } = this.sheet;
    if (!chargeSheetId || !patientId) return;
    // An answer without rows becomes an empty list, which keeps it apart from the undefined of a
    // failed query.
    const list = () => ChargeAgent.getOweStayPaidList(patientId).then((debts) => debts?.rows ?? []);
    const oweList = await this.step("正在查询欠费", list);
    if (!oweList) return;
    if (oweList.length === 0) {
      // the debt was repaid in the meantime
      void Toast.show("患者没有欠费", { warning: true });
      return this.reload();
    }
    // A single debt needs no choice. With two or more, the page asks which ones to repay.
    const chosen = oweList.length === 1 ? oweList : await pages.chooseDebts({ oweList, chargeSheetId });
    if (!chosen?.length) return;
    await this.moveMoney(CHARGE_SHEET_PAY, () => pages.repay({ chargeOweSheets: chosen }));
  }

  // ------------------------------------------------------------ payments that wait, or went wrong

  @actionEvent(events._EventCancelPayment)
  protected async _mapEventCancelPayment(): Promise<void> {
    const answer = await showQueryDialog("取消支付？", "付款人将不能继续支付这笔费用", "取消支付", "返回");
    if (answer !== DialogIndex.positive) return;
    await this.complete("正在取消", () => cancelPayments(this.sheet.id!));
    // The answer of the cancelling step isn't examined. Loading the sheet again shows what the
    // service made of it.
    await this.reload();
  }

  @actionEvent(events._EventHandleChargeAbnormal)
  protected async _mapEventHandleChargeAbnormal(event: events._EventHandleChargeAbnormal): Promise<void> {
    const { isShebaoAbnormal } = event;
    if (await pages.abnormalPayments({ chargeSheetId: this.sheet.id!, isShebaoAbnormal })) await this.reload();
  }

  // ------------------------------------------------------------ back to the beginning

  @actionEvent(events._EventReChargeTap)
  protected async _mapEventReChargeTap(): Promise<void> {
    const answer = await showQueryDialog("重新收费？", "收费单将变为待收费", "重新收费");
    if (answer !== DialogIndex.positive) return;
    // The condition tells when a sheet found at the service counts as reopened: as soon as its
    // status is no longer refunded.
    const sheet = await this.reopen(ChargeAgent.putChargeRefundBillRenew, ({ status }) => {
      return status !== ChargeStatus.refunded;
    });
    // payments now use the request for refunded sheets, until it is paid
    if (sheet) this.show(Object.assign(sheet, { reCharge__: true }));
  }

  @actionEvent(events._EventReOpenToCharge)
  protected async _mapEventReOpenToCharge(): Promise<void> {
    const sheet = await this.reopen(ChargeAgent.putChargeClosedBillOpen, ({ isClosed }) => !isClosed);
    // The service's answer replaces the sheet; without one, the closed sheet stays on display.
    if (sheet) this.show(sheet);
  }

  /**
   * Shared by both ways back to charging. The write is called as a plain function with the sheet's
   * id, so a method passed here must not rely on its this.
   */
  private reopen(
    write: (id: string) => Promise<ChargeInvoiceDetailData | undefined>,
    isOpen: (sheet: ChargeInvoiceDetailData) => boolean,
  ): Promise<ChargeInvoiceDetailData | undefined> {
    const lookUp = () => this.findSheet(isOpen);
    // The lookup has two uses: it fetches the sheet if the write answers with nothing, and it is
    // handed to once as the way to find out whether the write took effect.
    return this.once("正在打开", async () => (await write(this.sheet.id!)) ?? lookUp(), lookUp);
  }

  // ------------------------------------------------------------ later, or by the patient

  @actionEvent(events._EventSavePendingOrder)
  protected async _mapEventSavePendingOrder(): Promise<void> {
    // If saving fails, the sheet is not loaded again, so the entries are still there for another
    // try.
    if (!(await this.keep("正在挂单", ChargeAgent.saveNetworkDraft, "挂单失败"))) return;
    void Toast.show("挂单成功", { success: true });
    await this.reload();
  }

  @actionEvent(events._EventSendChargeInvoice)
  protected async _mapEventSendChargeInvoice(): Promise<void> {
    if (!(await this.hasPrices()) || !checkDeliveryAndDecoctionForCharge(this.sheet)) return;
    // Whether the patient is bound is asked first, because pushChargeOrder needs the answer as its
    // argument.
    if (await pushChargeOrder(this.sheet, await isPatientBound(this.sheet))) await this.reload();
  }

  @actionEvent(events._EventShowDiscountSummaryDetail)
  protected async _mapEventShowDiscountSummaryDetail(): Promise<void> {
    const { isCanSeeModifyPayMode, dataPermission } = this.innerState;
    const isChanged = await pages.transactions({
      detailData: this.sheet,
      isCanSeeModifyPayMode,
      modifyPayModeTypeStr: dataPermission?.cashierModifyPayModeTypeStr,
    });
    // The page can change how a payment was made, so the sheet is loaded again if it reports a
    // change.
    if (isChanged) await this.reload();
  }

  // ------------------------------------------------------------ calls

  /** The service's current version of the sheet, if it meets the condition. */
  private async findSheet(
    isSo: (sheet: ChargeInvoiceDetailData) => boolean,
  ): Promise<ChargeInvoiceDetailData | undefined> {
    const sheet = await ChargeAgent.getChargeInvoiceDetail(this.sheet.id!);
    return isSo(sheet) ? sheet : undefined;
  }

  /** Saves the changes. Answers whether that worked. */
  protected async keep(
    message: string,
    write: (sheet: ChargeInvoiceDetailData) => Promise<void>,
    failure: string,
  ): Promise<boolean> {
    const { sheet } = this;
    // Recognises a save whose answer was lost. A different signature shows that the sheet was
    // written since it was loaded, and equal charges show that it was with these changes. Either
    // one alone could also be true after someone else's save, or without any save.
    const isKept = (now: ChargeInvoiceDetailData) =>
      now.dataSignature !== sheet.dataSignature && chargesTheSame(now, sheet);
    // A new sale has no id to look it up by, so it is searched for in the list by its draft id. A
    // missing list counts as empty.
    const isOnHold = async () => {
      const { result = [] } = (await ChargeAgent.getChargeInvoiceList()) ?? {};
      return result.some(({ localDraftId }) => localDraftId === sheet.localDraftId) ? sheet : undefined;
    };
    // The write itself answers nothing, so the sheet is returned as the sign of success.
    const store = () => write(sheet).then(() => sheet);
    const kept = await this.once(
      message,
      () => (sheet.id ? store() : delivered(store, isOnHold)),
      // a new sale can be sent again, because its draft id prevents a second one
      async () => (sheet.id ? this.findSheet(isKept) : undefined),
      failure,
    );
    return !!kept;
  }
}
