import type { ReactNode } from "react";
import { InventoryDialog, type InventoryDialogProps } from "@/inventory/orders/dialogs/inventory-dialog";

interface Props extends InventoryDialogProps {
  /** what the order does: "入库" (receive) or "出库" (return) */
  content: string;
}

/** The head office approves or refuses a clinic's order. */
export class InStockReviewDialog extends InventoryDialog<Props> {
  protected override getReviewFailInputPlaceholder(): string {
    return `请输入取消${this.props.content}原因`;
  }
}

/** The clinic confirms or cancels an order that the head office created for it. */
export class InStockConformDialog extends InStockReviewDialog {
  protected override _renderReviewStatus(): ReactNode {
    const { content } = this.props;
    return this.renderDecision("确认结果", `确认${content}`, `取消${content}`);
  }
  protected override getReviewPassViewText(): string {
    return `确认${this.props.content}后将会实时更新库存信息`;
  }
}
