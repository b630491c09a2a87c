import type { InventoryClinicConfig } from "@/data/goods/inventory-clinic-config";
import type { PharmacyListItem } from "@/data/goods/pharmacy";
import { isOn } from "@/data/settings/switches";
import { StoreRooms } from "@/inventory/data/store-rooms";
import { userCenter } from "@/user-center/user-center";
import { InventoryInDetailStatus } from "../data/stock-in-codes";
import { StockInOrderState } from "../stock-in-order-bloc";
import { isStockKeeper, mayWriteOrders, purchases } from "../stock-in-rights";

const { waitAgree, waitConfirm, pass } = InventoryInDetailStatus;

/** A stock-in order on the service, and what the clinic can do with it. */
export class State extends StockInOrderState {
  pharmacyInfoConfig: InventoryClinicConfig | undefined;
  /** The store room that the clinic has chosen for confirming the order, if it isn't the one in the order. */
  entryPharmacy: PharmacyListItem | undefined;
  /** the changed comment of a draft */
  comment: string | undefined;
  hasChangeComment = false;
  /** Whether a draft was changed here and not submitted yet. */
  hasChanged = false;

  /** Whether the head office has to approve its clinics' stock-in orders. Undefined if it isn't known yet. */
  get stockInChainReview(): boolean | undefined {
    return this.pharmacyInfoConfig && isOn(this.pharmacyInfoConfig.chainReview?.stockInChainReview);
  }

  /** "入库" (receive) or "出库" (return) */
  get operation(): string {
    return this.detail?.isPurchaseWarehousing === false ? "出库" : "入库";
  }

  /** Whether the supplier and the delivery note can be corrected after the booking. */
  get canUpdate(): boolean {
    const { detail, stockInChainReview } = this;
    if (stockInChainReview === undefined || !this.isIn(pass)) return false;
    return !detail?.disableEditAmendmentOrder && !(stockInChainReview && userCenter.clinic?.isChainSubClinic);
  }

  /** Whether the order is still a draft, whose changes are sent with "完成". */
  get canAddMoreMedicine(): boolean {
    return (this.detail?.status ?? 0) < waitAgree && isStockKeeper();
  }

  get canRevoke(): boolean {
    if (this.stockInChainReview) return this.isIn(waitAgree) && (this.isReceiver || this.isHeadOffice);
    return this.isIn(waitConfirm) && this.isHeadOffice;
  }

  get canReview(): boolean {
    return this.isIn(waitAgree) && this.isHeadOffice;
  }

  get canConfirm(): boolean {
    return this.isIn(waitConfirm) && this.isReceiver;
  }

  get canReturn(): boolean {
    const { detail } = this;
    if (!detail?.isPurchaseWarehousing || detail.disableEditAmendmentOrder) return false;
    return this.isIn(pass) && mayWriteOrders(this.rooms, this.isReceiver ? detail.pharmacy?.no : undefined);
  }

  /** The store rooms into which the order can be confirmed. */
  get pharmacyList(): PharmacyListItem[] {
    return this.canConfirm && this.detail?.isPurchaseWarehousing ? this.rooms.choicesFor(purchases) : [];
  }

  private get rooms(): StoreRooms {
    return new StoreRooms(this.pharmacyInfoConfig);
  }

  private isIn(status: InventoryInDetailStatus): boolean {
    return this.detail?.status === status && isStockKeeper();
  }
  private get isHeadOffice(): boolean {
    return !!userCenter.clinic?.isChainAdminClinic;
  }
  private get isReceiver(): boolean {
    return userCenter.clinic?.clinicId === this.detail?.toOrganId;
  }
}
