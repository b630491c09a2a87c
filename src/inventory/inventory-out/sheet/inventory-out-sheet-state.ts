import { OrderSheetState } from "@/inventory/orders/sheet/order-sheet-bloc";
import { userCenter } from "@/user-center/user-center";
import { InventoryOutStatus, InventoryOutType } from "../data/stock-out-codes";
import type { InventoryOutSheetDetails } from "../data/stock-out-orders";
import { waitsForUs } from "../stock-out-texts";

const { waitConfirm, waitAgree } = InventoryOutStatus;
const { picking, frmLoss, revert } = InventoryOutType;

const atHeadOffice = () => !!userCenter.clinic?.isChainAdminClinic;

/** A stock-out order, and what the employee can see and do. */
export class InventoryOutSheetState extends OrderSheetState<InventoryOutSheetDetails> {
  get isPicking(): boolean {
    return this.detail?.type === picking;
  }

  get isReturn(): boolean {
    return this.detail?.type === revert;
  }

  get canViewPrice(): boolean {
    return !!this.employeesMeConfig?.employeeDataPermission?.inventory?.isCanSeeDamageGoodsPrice;
  }

  /** Whether to show costs. They are only known once the batches are. */
  get displayAmount(): boolean {
    const { id, type, status } = this.detail ?? {};
    const isOpen =
      (type === frmLoss && status === waitConfirm) || ((type === frmLoss || type === picking) && status === waitAgree);
    return !!id && !(atHeadOffice() && isOpen);
  }

  get canConfirm(): boolean {
    return !this.isCreate && this.detail?.status === waitConfirm && waitsForUs(waitConfirm);
  }

  get canReview(): boolean {
    return this.detail?.status === waitAgree && waitsForUs(waitAgree);
  }

  get canRevoke(): boolean {
    const { status, list } = this.detail ?? {};
    return (status === waitConfirm || status === waitAgree) && !waitsForUs(status) && !!list?.length;
  }

  /**
   * Whether lines can be changed. The one who confirms can correct quantities, except in returns, which depend on their
   * delivery.
   */
  get canEditLines(): boolean {
    return this.isCreate || (this.canConfirm && !this.isReturn);
  }

  get canSelectClinic(): boolean {
    return this.isCreate && atHeadOffice() && this.detail?.type === frmLoss;
  }
}
