import type { PharmacyListItem } from "@/data/goods/pharmacy";
import { InventoryAgent } from "@/inventory/data/inventory-agent";
import { OrderSheetState } from "@/inventory/orders/sheet/order-sheet-bloc";
import { roomsToWriteFor } from "@/inventory/orders/store-rooms";
import { userCenter } from "@/user-center/user-center";
import { awaitsIssuer, InventoryTransStatusType, locksStock } from "../data/transfer-codes";
import { InventoryTransOrderDetail, type PharmacySide } from "../data/transfer-orders";
import { Standpoint } from "../standpoint";

/** A transfer, and what the employee can see and do. */
export class TransferSheetState extends OrderSheetState<InventoryTransOrderDetail> {
  /** the store room for which the user has chosen to act */
  pharmacy: PharmacyListItem | undefined;

  /** The store room for which the employee acts. Undefined while he looks at all store rooms together. */
  get currentPharmacy(): PharmacyListItem | undefined {
    const { detail: order } = this;
    if (order && this.isCreate) return order[order.authorSide];
    return this.pharmacy ?? InventoryAgent.listedPharmacy(this.pharmacyInfoConfig);
  }

  /** The store rooms for which the employee can act, as long as the order isn't finished. */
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
    return !!this.currentPharmacy && (side === "outPharmacy" ? canConfirmOut : canConfirmIn);
  }
}
