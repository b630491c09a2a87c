import { OrderSheetState } from "@/inventory/orders/sheet/order-sheet-bloc";
import { InventoryTransStatusType } from "../data/transfer-codes";
import { InventoryTransOrderDetail, type PharmacySide } from "../data/transfer-orders";
import { Standpoint } from "../standpoint";

/** A transfer, and what the employee can see and do. */
export class TransferSheetState extends OrderSheetState<InventoryTransOrderDetail> {
  /**
   * The employee's side. Within a clinic he is on that of the store room that he has chosen, or for which he writes the
   * order.
   */
  get standpoint(): Standpoint {
    const { detail: order = new InventoryTransOrderDetail(), isCreate, rooms } = this;
    return new Standpoint(order, isCreate ? order[order.authorSide] : rooms.here);
  }

  get canViewPrice(): boolean {
    return !!this.employeesMeConfig?.employeeDataPermission?.inventory?.isCanSeeTransGoodsPrice;
  }

  /** Whether prices can differ from the cost. This isn't possible within a clinic. */
  get stockTransDiffPrice(): boolean {
    return !!this.pharmacyInfoConfig?.chainReview?.stockTransDiffPrice && !this.detail?.isInStore;
  }

  get canEditLines(): boolean {
    return (
      this.isCreate || (this.standpoint.isTransOut && this.detail?.status === InventoryTransStatusType.waitConfirm)
    );
  }

  /**
   * Whether the user can choose this side's store room. Within a clinic, the creator chooses the other one; between
   * clinics, each side chooses its own when it confirms.
   */
  canModifyPharmacy(side: PharmacySide): boolean {
    const { isTransOut, canConfirmOut, canConfirmIn } = this.standpoint;
    if (this.detail?.isInStore) return this.isCreate && side === (isTransOut ? "inPharmacy" : "outPharmacy");
    return this.rooms.isSplit && (side === "outPharmacy" ? canConfirmOut : canConfirmIn);
  }
}
