import { DialogIndex, showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import { Toast } from "@/base-ui/toast/toast";
import { actionEvent } from "@/bloc/bloc";
import { removed } from "@/net/refusal";
import { ChargeAgent } from "../../data/charge-agent";
import { isPatientBound, pushChargeOrder } from "../../utils/charge-ui-utils";
import type { OpenBill } from "./open-bill";
import * as events from "./sheet-events";
import { storeBill } from "./stored-bill";

/** The bill is kept for later, sent to the patient, or left. A sale has its own way: `SaleEnd`. */
export class BillEnd {
  constructor(private readonly bill: OpenBill) {}

  @actionEvent(events._EventSave)
  async save(): Promise<void> {
    const { bill } = this;
    if (!(await storeBill(bill, "正在保存", ChargeAgent.saveChargeInvoice, "保存失败"))) return;
    void Toast.show("保存成功", { success: true });
    await bill.reload();
  }

  @actionEvent(events._EventSavePendingOrder)
  async putOnHold(): Promise<void> {
    if (!(await storeBill(this.bill, "正在挂单", ChargeAgent.saveNetworkDraft, "挂单失败"))) return;
    void Toast.show("挂单成功", { success: true });
    await this.bill.reload();
  }

  @actionEvent(events._EventSendChargeInvoice)
  async send(): Promise<void> {
    const { bill } = this;
    // first, because the checks notice if the cashier has gone on meanwhile
    const isBound = await isPatientBound(bill.sheet);
    if (!(await bill.hasPrices()) || !(await bill.isReadyToCharge())) return;
    if (await pushChargeOrder(bill.sheet, isBound)) await bill.reload();
  }

  @actionEvent(events._EventDeleteDraft)
  async delete(): Promise<void> {
    await deleteOnHold(this.bill);
  }

  @actionEvent(events._EventBack)
  async goBack(): Promise<void> {
    await leaveAfterAsking(this.bill);
  }
}

/** Deletes what was put on hold, if the cashier confirms it. */
export async function deleteOnHold(bill: OpenBill): Promise<void> {
  const { sheet, id, told } = bill;
  if (!sheet.canDelete()) return;
  if ((await showQueryDialog("删除挂单？", "删除后不能恢复", "删除")) !== DialogIndex.positive) return;
  const remove = () =>
    removed(
      () => ChargeAgent.deleteNetworkDraft(id),
      () => ChargeAgent.getChargeInvoiceDetail(id),
    );
  if (await told.complete("正在删除", remove, "删除失败")) bill.close();
}

/** Closes the page. If changes would be lost, the cashier is asked first. */
export async function leaveAfterAsking(bill: OpenBill): Promise<void> {
  if (bill.hasUnsavedWork) {
    const answer = await showQueryDialog("确认退出编辑吗？", "你的修改内容还未保存，确定要离开 ？");
    if (answer !== DialogIndex.positive) return;
  }
  bill.close();
}
