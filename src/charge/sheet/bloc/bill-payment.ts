/*
 * Takes payments, gives refunds and settles debts. These three make their own checks and then go
 * through `moveMoney`, which locks the bill, opens the page, loads the bill again if the page
 * answers that something happened, and releases the lock at the end. Charging goes on to outside
 * pharmacies once the patient has paid. Cancelling, failed payments and the list of transactions
 * do without that lock and reload the bill themselves.
 */
import { errorSummary } from "@/base-business/error-text";
import { PatientOrderBusinessScene, PatientOrderLockType } from "@/base-business/online-message/patient-order-lock";
import { DialogIndex, showConfirmDialog, showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import { isOnTop, returnToList } from "@/base-ui/navigator/close-page-of";
import { Toast } from "@/base-ui/toast/toast";
import { actionEvent } from "@/bloc/bloc";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { URLProtocols } from "@/url-dispatcher/url-protocols";
import { wishForSheet } from "../../bargain/bargain-wishes";
import type { ChargeOweSheets } from "../../data/arrears-records";
import { ChargeAgent } from "../../data/charge-agent";
import { ChargeStatus } from "../../data/charge-codes";
import { cancelPayments } from "../../utils/cancel-payments";
import type { OpenBill } from "./open-bill";
import * as events from "./sheet-events";
import { sheetPages as pages } from "./sheet-pages";
import { judgeHasNeedRefund } from "./sheet-rules";

const { CHARGE_SHEET_PAY, CHARGE_SHEET_REFUND } = PatientOrderBusinessScene;

/** Payments, refunds and debts. */
export class BillPayment {
  constructor(private readonly bill: OpenBill) {}

  @actionEvent(events._EventChargeTap)
  async charge(): Promise<void> {
    const { bill } = this;
    if (!(await bill.hasPrices())) return;
    const { sheet } = bill;
    const hasPartedPaid = sheet.status === ChargeStatus.partCharged;
    const selects = bill.state.selectedChargeItems.values().flat();
    // A partly charged bill may go on without a selected line, because the rest of its price is
    // still due.
    if (selects.length === 0 && !hasPartedPaid) {
      void Toast.show("请选择收费项目", { warning: true });
      return;
    }
    if (!(await bill.isReadyToCharge())) return;
    const { needPayFee, totalFee, draftAdjustmentFee } = sheet.chargeSheetSummary ?? {};
    // Missing amounts are passed as 0, while empty promotions and a missing member are left out
    // altogether.
    const chargePayData = {
      ...bill.payKind,
      chargeInvoiceDetailData: JsonMapper.copy(sheet),
      selects,
      receivableFee: needPayFee ?? 0,
      totalFee: totalFee ?? 0,
      adjustmentFee: draftAdjustmentFee ?? 0,
      ...(sheet.promotions && { promotions: sheet.promotions }),
      ...(sheet.memberId && { memberId: sheet.memberId }),
    };
    await this.moveMoney(CHARGE_SHEET_PAY, async () => {
      const end = await pages.pay({ chargePayData });
      // Three ends are possible. A page that was left without a result gives undefined, so nothing
      // is reloaded. A payment gives a result, so `moveMoney` reloads. A changed price must give
      // undefined too, because no money was moved and a reload would compete with the new price.
      if (!end?.isRepriced) return end;
      // Compared with undefined, since a bargained price of 0 is a price as well.
      if (end.bargainedPrice === undefined) bill.calculate();
      else {
        wishForSheet(sheet, end.bargainedPrice);
        bill.pricesChanged(false);
      }
      return undefined;
    });
    // Also reached when the payment was given up or the lock refused. The conditions in the method
    // decide whether anything is left to do.
    await this.payOutsidePharmacies();
  }

  /** After the patient has paid, the clinic pays outside pharmacies, which only then send the medicines. */
  private async payOutsidePharmacies(): Promise<void> {
    // Taken from the state and not from the caller's `sheet`, because the payment has usually
    // caused a reload and only the new sheet has the new status.
    const { status, chargeForms = [] } = this.bill.state.detailData ?? {};
    // Forms that need no payment or have no order id yield an empty list, which `flatMap` drops.
    // Flags 1, 0, 1 with the ids A, B and none give just A.
    const orderIds = chargeForms.flatMap((form) => (form.isAirPharmacyNeedPaid === 1 && form.airPharmacyOrderId) || []);
    if (!isOnTop(this.bill) || status !== ChargeStatus.charged || orderIds.length === 0) return;
    await pages.payAirPharmacy({ orderIds, shouldBackToChargeListPage: false });
    // the bill is done with, and must not stay open below its list
    await returnToList(this.bill, URLProtocols.CHARGE_TAB);
  }

  /** Opens a page for a payment or refund. The bill is locked meanwhile, and loaded again if money was moved. */
  private async moveMoney(scene: PatientOrderBusinessScene, open: () => Promise<unknown>): Promise<void> {
    const { bill } = this;
    if (!bill.isCurrent()) return;
    const { chargeSheet } = PatientOrderLockType;
    // Two separate blocks, because the lock is released only after it was taken. If `take` throws,
    // the cashier gets the reason and no page opens.
    try {
      // a second tap must not open a second payment beside the first
      if (!(await bill.slowStep.complete("正在打开", () => bill.locks.take(chargeSheet, scene)))) return;
    } catch (error) {
      await showConfirmDialog("暂不能操作", errorSummary(error));
      return;
    }
    try {
      // The page stays closed if the cashier no longer waits for it, but the lock is still
      // released. The reload is awaited first, so the bill remains locked until it has finished.
      if (bill.slowStep.isAwaited && (await open())) await bill.reload();
    } finally {
      bill.locks.release(chargeSheet);
    }
  }

  @actionEvent(events._EventRefundTap)
  async refund(): Promise<void> {
    const { bill } = this;
    const { sheet } = bill;
    if (!judgeHasNeedRefund(sheet)) {
      void Toast.show("没有可退费的项目，已发的药品请先退药", { warning: true });
      return;
    }
    await this.moveMoney(CHARGE_SHEET_REFUND, async () => {
      // nobody tells the bill when the pharmacy begins with a prescription, or takes that back
      const now = await bill.told.run("正在打开", () => ChargeAgent.getChargeInvoiceDetail(sheet.id!));
      if (!now || !bill.slowStep.isAwaited) return undefined;
      // Only the restriction is taken over from the fresh answer; everything else on the sheet
      // stays as it is.
      const steps = new Map(now.chargeForms?.map(({ id, refundRestriction }) => [id, refundRestriction]));
      // A form that the answer does not contain gets undefined, so an old restriction does not
      // survive.
      for (const form of sheet.chargeForms ?? []) Object.assign(form, { refundRestriction: steps.get(form.id) });
      return pages.refund({ detailData: JsonMapper.copy(sheet) });
    });
  }

  @actionEvent(events._EventRePayment)
  async repay(): Promise<void> {
    const { bill } = this;
    // The id of the patient object steps in only if the sheet's own `patientId` is undefined.
    const { id: chargeSheetId, patient, patientId = patient?.id } = bill.sheet;
    if (!chargeSheetId || !patientId) return;
    const oweList = await this.debtsOf(patientId);
    if (!oweList) return;
    let chosen: ChargeOweSheets[] | undefined = oweList;
    // A single debt goes straight to payment. With three debts and two chosen, the list is read
    // again: if one of the two is settled by then, only the other is paid, and if both are,
    // `debtsOf` says so and nothing opens.
    if (oweList.length > 1) {
      // Leaving the page and choosing nothing both end without a payment.
      const ids = (await pages.chooseDebts({ oweList, chargeSheetId }))?.map(({ id }) => id);
      // colleagues may have settled some of them while the cashier chose
      chosen = ids?.length ? await this.debtsOf(patientId, ({ id }) => ids.includes(id)) : undefined;
    }
    if (chosen) await this.moveMoney(CHARGE_SHEET_PAY, () => pages.repay({ chargeOweSheets: chosen }));
  }

  /** Undefined if there are none any more, which the cashier is told. */
  private async debtsOf(
    patientId: string,
    isMeant: (debt: ChargeOweSheets) => boolean = () => true,
  ): Promise<ChargeOweSheets[] | undefined> {
    const { bill } = this;
    // An answer without rows counts as an empty list, which means that nothing is owed.
    const list = () => ChargeAgent.getOweStayPaidList(patientId).then((debts) => debts?.rows?.filter(isMeant) ?? []);
    const debts = await bill.told.run("正在查询欠费", list);
    // Undefined means that no list was obtained, which must not be mistaken for settled debts.
    if (!debts || !bill.slowStep.isAwaited) return undefined;
    if (debts.length > 0) return debts;
    void Toast.show("欠费已结清", { warning: true });
    await bill.reload();
    return undefined;
  }

  // ------------------------------------------------------------ payments that wait, or went wrong

  @actionEvent(events._EventCancelPayment)
  async cancel(): Promise<void> {
    const { bill } = this;
    const answer = await showQueryDialog("取消支付？", "付款人将不能继续支付这笔费用", "取消支付", "返回");
    if (answer !== DialogIndex.positive) return;
    await bill.told.complete("正在取消", () => cancelPayments(bill.sheet.id!));
    // Done whatever `complete` has answered, so that the page shows how the payment really stands.
    await bill.reload();
  }

  @actionEvent(events._EventHandleChargeAbnormal)
  async settleFailure({ isShebaoAbnormal }: events._EventHandleChargeAbnormal): Promise<void> {
    const { bill } = this;
    if (await pages.abnormalPayments({ chargeSheetId: bill.sheet.id!, isShebaoAbnormal })) await bill.reload();
  }

  @actionEvent(events._EventShowDiscountSummaryDetail)
  async viewTransactions(): Promise<void> {
    const { bill } = this;
    const { isCanSeeModifyPayMode, dataPermission } = bill.state;
    const isChanged = await pages.transactions({
      detailData: bill.sheet,
      isCanSeeModifyPayMode,
      modifyPayModeTypeStr: dataPermission?.cashierModifyPayModeTypeStr,
    });
    // Looking at the transactions alone does not reload the bill, only a change reported by the
    // page does.
    if (isChanged) await bill.reload();
  }
}
