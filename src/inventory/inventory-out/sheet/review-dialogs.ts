import type { ReactNode } from "react";
import { InventoryDialog, type InventoryDialogProps } from "@/inventory/orders/dialogs/inventory-dialog";

/** The clinic confirms or cancels goods that the head office wrote off for it. */
export class InStockOutConformCancelDialog extends InventoryDialog {
  protected override _renderReviewStatus(): ReactNode {
    return this.renderDecision("确认结果：", "确认出库", "取消出库");
  }
  protected override getReviewPassViewText(): string {
    return "确认出库将会实时更新库存信息";
  }
  protected override getReviewFailInputPlaceholder(): string {
    return "请输入取消出库原因";
  }
}

/** The head office approves or refuses an order of the clinic `reviewOrgan`. */
export class InStockOutPassRefuseDialog extends InventoryDialog<InventoryDialogProps & { reviewOrgan: string }> {
  protected override _renderReviewStatus(): ReactNode {
    return this.renderDecision("审核结果：", "通过", "不通过");
  }
  protected override getReviewPassViewText(): string {
    return `出库单审核通过后，将会改变${this.props.reviewOrgan}库存`;
  }
  protected override getReviewFailInputPlaceholder(): string {
    return "请输入取消出库原因";
  }
}
