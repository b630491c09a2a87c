import { OrderSheetState } from "@/inventory/orders/sheet/order-sheet-bloc";
import { InventoryReceptionOrderStatus } from "../data/reception-codes";
import type { InventoryReceptionOrderDetail } from "../data/reception-orders";
import { mayRevoke, maySeePrices, speaksFor, waitsForUs } from "../reception-rules";
import { ReturnChoice } from "../revert/return-choice";

const { waitOutConfirm, completed } = InventoryReceptionOrderStatus;

/** A requisition, and what the employee can see and do. */
export class InventoryReceptionSheetState extends OrderSheetState<InventoryReceptionOrderDetail> {
  get canViewPrice(): boolean {
    return maySeePrices(this.employeesMeConfig);
  }

  get canDecide(): boolean {
    return !!this.detail?.id && waitsForUs(this.detail, this.rooms.here);
  }

  /** Whether batches can be chosen. In returns they are fixed. */
  get canSelectBatch(): boolean {
    return this.canDecide && this.detail?.status === waitOutConfirm && !this.detail.isReturn;
  }

  get canRevoke(): boolean {
    return !!this.detail && mayRevoke(this.detail, this.rooms.here);
  }

  get canReturn(): boolean {
    const { detail, rooms } = this;
    const { here } = rooms;
    if (detail?.status !== completed || detail.isReturn || !rooms.mayWrite("enablePharmacyTransInOnlyView"))
      return false;
    const isOurs = speaksFor(detail, detail.outPharmacy, here) || speaksFor(detail, detail.inPharmacy, here);
    // unfinished returns may already contain everything that is left
    return isOurs && new ReturnChoice(detail).returnable.length > 0;
  }
}
