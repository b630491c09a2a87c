/*
 * Closes a bill, or makes a closed or refunded one chargeable again. Both ways back share `reopen`
 * and differ in the request they send and in the test that recognises a stored sheet as open
 * again. The sheet that comes back replaces the shown one; without it, `show` is not called.
 */
import { DialogIndex, showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import { actionEvent } from "@/bloc/bloc";
import { ChargeAgent } from "../../data/charge-agent";
import { ChargeStatus } from "../../data/charge-codes";
import type { ChargeInvoiceDetailData } from "../../data/charge-records";
import { closeChargeSheetWithUIAsk } from "../../utils/charge-ui-utils";
import type { OpenBill } from "./open-bill";
import * as events from "./sheet-events";
import { findStored } from "./stored-bill";

/** The bill is closed, or can be charged again after it was closed or refunded. */
export class BillClosing {
  constructor(private readonly bill: OpenBill) {}

  @actionEvent(events._EventCloseChargeSheet)
  async close(): Promise<void> {
    const { bill } = this;
    const { sheet } = bill;
    // or nobody would charge what the doctor has just ordered
    const isCurrent = () => bill.sheet === sheet && !bill.state.isOutdated;
    // The check is handed over as a function, so it can be made at a later moment. It compares
    // objects, not ids: the same bill loaded again already makes it false.
    await closeChargeSheetWithUIAsk(bill, bill.id, !!sheet.isNetworkDraft, isCurrent);
  }

  @actionEvent(events._EventReChargeTap)
  async chargeAnew(): Promise<void> {
    const answer = await showQueryDialog("重新收费？", "收费单将变为待收费", "重新收费");
    if (answer !== DialogIndex.positive) return;
    const sheet = await this.reopen(ChargeAgent.putChargeRefundBillRenew, ({ status }) => {
      return status !== ChargeStatus.refunded;
    });
    // payments now use the request for refunded sheets, until it is paid
    if (sheet) this.bill.show(Object.assign(sheet, { reCharge__: true }));
  }

  @actionEvent(events._EventReOpenToCharge)
  async open(): Promise<void> {
    const sheet = await this.reopen(ChargeAgent.putChargeClosedBillOpen, ({ isClosed }) => !isClosed);
    if (sheet) this.bill.show(sheet);
  }

  private reopen(
    write: (id: string) => Promise<ChargeInvoiceDetailData | undefined>,
    isOpen: (sheet: ChargeInvoiceDetailData) => boolean,
  ): Promise<ChargeInvoiceDetailData | undefined> {
    const { bill } = this;
    const lookUp = () => findStored(bill, isOpen);
    // A request that answers without a sheet is not taken as a failure: `lookUp` then has to
    // supply the sheet, judged by `isOpen`.
    return bill.told.once("正在打开", async () => (await write(bill.sheet.id!)) ?? lookUp(), lookUp);
  }
}
