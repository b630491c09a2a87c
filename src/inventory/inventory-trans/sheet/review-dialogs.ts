/*
 * Gives the three approval steps of a transfer their own wording, while `InventoryDialog` supplies
 * the dialog itself. The bloc opens the one that fits the awaited step and reads the comment from
 * its result.
 */
import type { ReactNode } from "react";
import { InventoryDialog, type InventoryDialogProps } from "@/inventory/orders/dialogs/inventory-dialog";

/** The head office approves or refuses. */
export class TransReviewDialog extends InventoryDialog<InventoryDialogProps & { reviewOrgan?: string }> {
  /**
   * `reviewOrgan` holds the whole sentence about the next step, as built in `awaitedStep`, and not
   * just a clinic's name.
   */
  protected override getReviewPassViewText(): string {
    return this.props.reviewOrgan ?? "";
  }
  protected override getReviewFailInputDesc(): string {
    return "审核不通过将解除调出方的锁定库存";
  }
  protected override getReviewFailInputPlaceholder(): string {
    return "请输入审核驳回的原因";
  }
}

/** The issuing side agrees to a request or refuses it. */
export class TransConfirmDialog extends InventoryDialog {
  protected override _renderReviewStatus(): ReactNode {
    return this.renderDecision("确认结果", "通过", "驳回");
  }
  protected override getReviewPassViewText(): string {
    return "确认调出后，将锁定相关库存";
  }
  protected override getReviewFailInputPlaceholder(): string {
    return "请输入驳回的原因";
  }
}

/** The receiving side accepts the goods or refuses them. */
export class TransConfirmInStockDialog extends InventoryDialog {
  /**
   * The labels match the buttons on the page that lead here, "确认入库" for accepting and "取消入库" for
   * refusing.
   */
  protected override _renderReviewStatus(): ReactNode {
    return this.renderDecision("确认结果", "确认入库", "取消入库");
  }
  protected override getReviewPassViewText(): string {
    return "确认通过后将会实时更新库存信息";
  }
  protected override getReviewFailInputPlaceholder(): string {
    return "";
  }
}
