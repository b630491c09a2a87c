/*
 * Carries out the ways in which the cashier can finish or leave a sale, each bound to an event by
 * actionEvent. Sending, putting on hold and deleting a draft end in leave, which discards the
 * local draft and closes the page. Saving returns to the list instead, and going back normally
 * keeps the draft. All of them work on the one OpenSale, whose sheet, draft keeper and checks they
 * share.
 */
import { errorSummary } from "@/base-business/error-text";
import { DialogIndex, showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import { returnToList } from "@/base-ui/navigator/close-page-of";
import { Toast } from "@/base-ui/toast/toast";
import { actionEvent } from "@/bloc/bloc";
import { URLProtocols } from "@/url-dispatcher/url-protocols";
import { ChargeAgent } from "../data/charge-agent";
import { deleteOnHold, leaveAfterAsking } from "../sheet/bloc/bill-end";
import * as events from "../sheet/bloc/sheet-events";
import { storeBill } from "../sheet/bloc/stored-bill";
import { isPatientBound, pushChargeOrder } from "../utils/charge-ui-utils";
import { checkDeliveryAndDecoctionForCharge } from "../utils/delivery";
import type { OpenSale } from "./open-sale";

/** The sale is put on hold, sent to the patient, or left as a draft. */
export class SaleEnd {
  constructor(private readonly sale: OpenSale) {}

  @actionEvent(events._EventSendChargeInvoice)
  async send(): Promise<void> {
    const { sale } = this;
    const { sheet } = sale;
    // first, because the checks notice if the cashier has gone on meanwhile
    const isBound = await isPatientBound(sheet);
    if (!(await sale.isReadyToCharge()) || !(await sale.hasPrices())) return;
    // Unless the push succeeds, the page stays open and the draft is kept.
    if (await pushChargeOrder(sheet, isBound)) await this.leave();
  }

  /** Any cashier can go on with a sale on hold. */
  @actionEvent(events._EventSavePendingOrder)
  async putOnHold(): Promise<void> {
    const { sale } = this;
    if (!sale.sheet.chargeForms?.length) {
      void Toast.show("请添加收费项", { warning: true });
      return;
    }
    // In contrast to send, isFilled isn't asked here. The patient is checked first, so the cashier
    // isn't asked about the draft in vain.
    if (!sale.isPatientKnown() || !(await sale.shownDraft.isNeeded("是否仍要挂单？"))) return;
    // The local draft may be the only copy, so it is removed only once the bill has been stored.
    if (await storeBill(sale, "正在挂单", ChargeAgent.saveNetworkDraft, "挂单失败")) await this.leave("挂单成功");
  }

  @actionEvent(events._EventSave)
  async save(): Promise<void> {
    const { sale } = this;
    if (!checkDeliveryAndDecoctionForCharge(sale.sheet)) return;
    if (!(await storeBill(sale, "正在保存", ChargeAgent.saveChargeInvoice, "保存失败"))) return;
    void Toast.show("保存成功", { success: true });
    await returnToList(sale, URLProtocols.CHARGE_TAB);
  }

  @actionEvent(events._EventDeleteDraft)
  async delete(): Promise<void> {
    // A sale that isn't a local draft has to be deleted elsewhere than on this device.
    if (!this.sale.sheet.isLocalDraft) return deleteOnHold(this.sale);
    if ((await showQueryDialog("删除草稿？", "", "删除")) === DialogIndex.positive) await this.leave();
  }

  /** Removes the draft and closes the page. */
  private async leave(message?: string): Promise<void> {
    const { sheet, keeper, drafts } = this.sale;
    const { isLocalDraft, localDraftId } = sheet;
    // Must come before the removal, or the keeper could write the draft again afterwards.
    keeper.dispose();
    // A failed removal is ignored, so it can't keep the page open.
    if (isLocalDraft && localDraftId) await drafts.removeDraft(localDraftId).catchIgnore();
    if (message) void Toast.show(message, { success: true });
    this.sale.close();
  }

  /** Saves the draft without asking. */
  @actionEvent(events._EventBack)
  async goBack(): Promise<void> {
    const { state, drafts, shownDraft } = this.sale;
    const { detailData: sheet } = state;
    // Also taken while no sheet has been loaded yet.
    if (!sheet?.isLocalDraft) return leaveAfterAsking(this.sale);
    try {
      // A draft without content, or one that the cashier no longer wants, is removed instead of
      // saved.
      if (sheet.hasContent() && (await shownDraft.isNeeded("是否仍要保留？"))) await drafts.saveDraft(sheet);
      else await drafts.removeDraft(sheet.localDraftId!);
    } catch (error) {
      const answer = await showQueryDialog("草稿保存失败，仍然离开？", errorSummary(error), "离开");
      // Staying leaves the sheet on the page, so the cashier can try again.
      if (answer !== DialogIndex.positive) return;
    }
    this.sale.close();
  }
}
