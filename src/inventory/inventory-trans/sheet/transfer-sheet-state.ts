import type { PharmacyListItem } from "@/data/goods/pharmacy";
import { InventoryAgent } from "@/inventory/data/inventory-agent";
import { OrderSheetState } from "@/inventory/orders/sheet/order-sheet-bloc";
import { roomsToWriteFor } from "@/inventory/orders/store-rooms";
import { userCenter } from "@/user-center/user-center";
import { awaitsIssuer, InventoryTransStatusType, InventoryTransType, locksStock } from "../data/transfer-codes";
import { InventoryTransOrderDetail } from "../data/transfer-orders";
import { Standpoint } from "../standpoint";

export type PharmacySide = "outPharmacy" | "inPharmacy";

/** A transfer, and what this employee may see and do of it. */
export class TransferSheetState extends OrderSheetState<InventoryTransOrderDetail> {
  /** the store room for which the user has said that he speaks */
  pharmacy: PharmacyListItem | undefined;

  /** The store room that the employee speaks for. Who looks at all of them together speaks for none yet. */
  get currentPharmacy(): PharmacyListItem | undefined {
    const { detail: order } = this;
    if (this.isCreate) return order?.type === InventoryTransType.transIn ? order.inPharmacy : order?.outPharmacy;
    return this.pharmacy ?? InventoryAgent.listedPharmacy(this.pharmacyInfoConfig);
  }

  /** For these he can, while the order is open. */
  get roomsToSpeakFor(): PharmacyListItem[] {
    const { detail: order, pharmacyInfoConfig: config } = this;
    const isOpen = awaitsIssuer(order?.status) || locksStock(order?.status);
    if (this.isCreate || !order?.isInStore || !isOpen || this.currentPharmacy?.no !== undefined) return [];
    if (order.fromOrgan?.id && order.fromOrgan.id !== userCenter.clinic?.clinicId) return [];
    return roomsToWriteFor(config, ({ no }) => no !== order.outPharmacy?.no && no !== order.inPharmacy?.no);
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
