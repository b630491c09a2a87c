import type { PharmacyListItem } from "@/data/goods/pharmacy";
import { isOn } from "@/data/settings/switches";
import type { InventoryClinicConfig } from "@/inventory/data/inventory-clinic-config";
import { userCenter } from "@/user-center/user-center";
import { InventoryInDetailStatus } from "../data/stock-in-codes";
import { StockInOrderState } from "../stock-in-order-bloc";
import { isStockKeeper, mayWriteOrders, receivingRooms } from "../stock-in-rights";

const { waitAgree, waitConfirm, pass } = InventoryInDetailStatus;

/** An order of the service, and what the signed-in clinic may do with it. */
export class State extends StockInOrderState {
  pharmacyInfoConfig: InventoryClinicConfig | undefined;
  /** The clinic confirms the order into another store room than it names. */
  entryPharmacy: PharmacyListItem | undefined;
  /** of a draft, as it was changed here */
  comment: string | undefined;
  hasChangeComment = false;
  /** A draft was changed here, and not submitted yet. */
  hasChanged = false;

  /** Whether the head office reviews what its clinics receive. Nothing while it isn't known. */
  get stockInChainReview(): boolean | undefined {
    return this.pharmacyInfoConfig && isOn(this.pharmacyInfoConfig.chainReview?.stockInChainReview);
  }

  /** "入库" or "出库" */
  get operation(): string {
    return this.detail?.isPurchaseWarehousing === false ? "出库" : "入库";
  }

  /** Supplier and delivery note of a booked order can be put right. */
  get canUpdate(): boolean {
    const { detail, stockInChainReview } = this;
    if (stockInChainReview === undefined || !this.isIn(pass)) return false;
    return !detail?.disableEditAmendmentOrder && !(stockInChainReview && userCenter.clinic?.isChainSubClinic);
  }

  /** A draft is still written: what changes here is sent with "完成". */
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
    return this.isIn(pass) && mayWriteOrders(detail.pharmacy);
  }

  /** Those that the order can be confirmed into. */
  get pharmacyList(): PharmacyListItem[] {
    return this.canConfirm && this.detail?.isPurchaseWarehousing ? receivingRooms(this.pharmacyInfoConfig) : [];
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
