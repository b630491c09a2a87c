import type { PharmacyListItem } from "@/data/goods/pharmacy";
import { InventoryAgent } from "@/inventory/data/inventory-agent";
import { OrderSheetState } from "@/inventory/orders/sheet/order-sheet-bloc";
import { InventoryTransStatusType } from "../data/transfer-codes";
import { InventoryTransOrderDetail } from "../data/transfer-orders";
import { Standpoint } from "../standpoint";

export type PharmacySide = "outPharmacy" | "inPharmacy";

/** A transfer, and what this employee may see and do of it. */
export class TransferSheetState extends OrderSheetState<InventoryTransOrderDetail> {
  get currentPharmacy(): PharmacyListItem | undefined {
    return InventoryAgent.workingPharmacy(this.pharmacyInfoConfig);
  }

  get standpoint(): Standpoint {
    return new Standpoint(this.detail ?? new InventoryTransOrderDetail(), this.currentPharmacy);
  }

  get canViewPrice(): boolean {
    return !!this.employeesMeConfig?.employeeDataPermission?.inventory?.isCanSeeTransGoodsPrice;
  }

  /** Inside a clinic goods cost what they have cost. */
  get stockTransDiffPrice(): boolean {
    return !!this.pharmacyInfoConfig?.chainReview?.stockTransDiffPrice && !this.detail?.isInStore;
  }

  get canEditLines(): boolean {
    return (
      this.isCreate || (this.standpoint.isTransOut && this.detail?.status === InventoryTransStatusType.waitConfirm)
    );
  }

  /** Inside a clinic the author chooses the other store room; between clinics each side its own, as it confirms. */
  canModifyPharmacy(side: PharmacySide): boolean {
    const { isTransOut, canConfirmOut, canConfirmIn } = this.standpoint;
    if (this.detail?.isInStore) return this.isCreate && side === (isTransOut ? "inPharmacy" : "outPharmacy");
    return !!this.currentPharmacy && (side === "outPharmacy" ? canConfirmOut : canConfirmIn);
  }
}
