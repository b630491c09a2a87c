import { OrderSheetState } from "@/inventory/orders/sheet/order-sheet-bloc";
import { userCenter } from "@/user-center/user-center";
import { InventoryOutStatus, InventoryOutType } from "../data/stock-out-codes";
import type { InventoryOutSheetDetails } from "../data/stock-out-orders";
import { waitsForUs } from "../stock-out-texts";

const { waitConfirm, waitAgree } = InventoryOutStatus;
const { picking, frmLoss, revert } = InventoryOutType;

const atHeadOffice = () => !!userCenter.clinic?.isChainAdminClinic;

/** An order, and what this employee may see and do of it. */
export class InventoryOutSheetState extends OrderSheetState<InventoryOutSheetDetails> {
  get isPicking(): boolean {
    return this.detail?.type === picking;
  }

  get canViewPrice(): boolean {
    return !!this.employeesMeConfig?.employeeDataPermission?.inventory?.isCanSeeDamageGoodsPrice;
  }

  /** What goods cost is known once their batches are. */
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

  /** Who confirms may put the counts right; a return is bound to its delivery. */
  get canEditLines(): boolean {
    return this.isCreate || (this.canConfirm && this.detail?.type !== revert);
  }

  get canEditRemark(): boolean {
    return this.isCreate || (this.canReview && this.detail?.type === revert);
  }

  get canSelectClinic(): boolean {
    return this.isCreate && atHeadOffice() && this.detail?.type === frmLoss;
  }
}
