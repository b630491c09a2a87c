/*
 * Words the review step of the inventory dialog for stock checks; the caller's hint for the
 * refusal reason wins unless it is null or undefined.
 */
import type { ReactNode } from "react";
import { InventoryDialog, type InventoryDialogProps } from "@/inventory/orders/dialogs/inventory-dialog";

interface Props extends InventoryDialogProps {
  needReasonContTips?: string | undefined;
}

export class InventoryCheckReviewDialog extends InventoryDialog<Props> {
  protected override _renderReviewStatus(): ReactNode {
    return this.renderDecision("审核结果", "通过", "驳回");
  }
  protected override getReviewFailInputPlaceholder(): string {
    return this.props.needReasonContTips ?? "请输入审核驳回的原因";
  }
}
