import { InventoryAgent } from "@/inventory/data/inventory-agent";
import { OrderSheetState } from "@/inventory/orders/sheet/order-sheet-bloc";
import { InventoryReceptionOrderStatus } from "../data/reception-codes";
import type { InventoryReceptionOrderDetail } from "../data/reception-orders";
import { type Here, mayRevoke, maySeePrices, speaksFor, waitsForUs } from "../reception-rules";
import { ReturnChoice } from "../revert/return-choice";

const { waitOutConfirm, completed } = InventoryReceptionOrderStatus;

/** An order, and what this employee may see and do of it. */
export class InventoryReceptionSheetState extends OrderSheetState<InventoryReceptionOrderDetail> {
  /** of the store room that the page was opened for */
  pharmacyNo: number | undefined;

  get here(): Here {
    return InventoryAgent.listedPharmacy(this.pharmacyInfoConfig, this.pharmacyNo);
  }

  get canViewPrice(): boolean {
    return maySeePrices(this.employeesMeConfig);
  }

  get canDecide(): boolean {
    return !!this.detail?.id && waitsForUs(this.detail, this.here);
  }

  /** A return is bound to the batches that came. */
  get canSelectBatch(): boolean {
    return this.canDecide && this.detail?.status === waitOutConfirm && !this.detail.isReturn;
  }

  get canRevoke(): boolean {
    return !!this.detail && mayRevoke(this.detail, this.here);
  }

  get canReturn(): boolean {
    const { detail, here } = this;
    if (detail?.status !== completed || detail.isReturn || here?.enablePharmacyTransInOnlyView) return false;
    const isOurs = speaksFor(detail, detail.outPharmacy, here) || speaksFor(detail, detail.inPharmacy, here);
    // an open return may name all that is left
    return isOurs && new ReturnChoice(detail).returnable.length > 0;
  }
}
