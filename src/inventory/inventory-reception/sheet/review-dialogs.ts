import type { ReactNode } from "react";
import { InventoryDialog, type InventoryDialogProps } from "@/inventory/orders/dialogs/inventory-dialog";

/** The receiving side refuses goods that are already reserved for it. */
export class ReceptionStockOutRefuseDialog extends InventoryDialog {
  protected override _renderReviewStatus(): ReactNode {
    return this.renderDecision("确认结果：", "确认", "驳回");
  }
  protected override getReviewPassViewText(): string {
    return "库存信息将实时更新";
  }
  protected override getReviewFailInputDesc(): string {
    return "驳回后将解除锁定库存";
  }
  protected override getReviewFailInputPlaceholder(): string {
    return "请输入取消驳回原因";
  }
}

/** The issuing side agrees or refuses. */
export class ReceptionStockOutPassDialog extends InventoryDialog<InventoryDialogProps & { inPharmacyName?: string }> {
  protected override _renderReviewStatus(): ReactNode {
    return this.renderDecision("确认结果：", "确认领用", "驳回");
  }
  protected override getReviewPassViewText(): string {
    return `确认领用后将锁定库存，待${this.props.inPharmacyName ?? "入库库房"}确认入库后扣除`;
  }
  protected override getReviewFailInputPlaceholder(): string {
    return "请输入驳回原因";
  }
}

/** The receiving side confirms or refuses. */
export class ReceptionStockInPassDialog extends InventoryDialog {
  protected override _renderReviewStatus(): ReactNode {
    return this.renderDecision("确认结果：", "确认入库", "驳回");
  }
  protected override getReviewPassViewText(): string {
    return "确认通过后将会实时更新库存信息";
  }
  protected override getReviewFailInputPlaceholder(): string {
    return "请输入驳回原因";
  }
}

/** The head office approves or refuses. The store rooms may still have to confirm. */
export class ReceptionReviewDialog extends InventoryDialog {
  protected override getReviewPassViewText(): string {
    return "审核通过后，门店即可完成领用";
  }
}
