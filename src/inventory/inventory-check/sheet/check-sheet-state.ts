/*
 * Holds what the check sheet shows and derives from it who may do what. The rights follow from the
 * order's status, the user's clinic and whether the check is still being created. They are
 * computed on each read, so they change as soon as the detail is replaced.
 */
import type { ApprovalInstDetail } from "@/data/goods/inventory-pharmacy-agent";
import type { PharmacyListItem } from "@/data/goods/pharmacy";
import { InventoryCheckDetailStatus } from "@/inventory/data/inventory-codes";
import { OrderSheetState } from "@/inventory/orders/sheet/order-sheet-bloc";
import { lastStep } from "@/inventory/orders/sheet/order-sheet-views";
import { userCenter } from "@/user-center/user-center";
import type { InventoryCheckDetail } from "../data/check-detail";

const { waitVerify, refused, revoke } = InventoryCheckDetailStatus;

export class CheckSheetState extends OrderSheetState<InventoryCheckDetail> {
  approvalInstDetail: ApprovalInstDetail | undefined;
  /** the last counted line, to scroll to it */
  focusKey: string | undefined;

  /**
   * Which role reviews depends on the kind of clinic: the manager where isDrumelo is set, the
   * chain's head clinic elsewhere. Without a clinic, nobody can review.
   */
  get canReview(): boolean {
    const { isChainAdminClinic, isDrumelo, isManager } = userCenter.clinic ?? {};
    return this.detail?.status === waitVerify && !!(isDrumelo ? isManager : isChainAdminClinic);
  }
  get canRevoke(): boolean {
    return this.isOurs && this.detail?.status === waitVerify;
  }
  /**
   * Needs refused or revoked, while reviewing and revoking need a waiting check, so editing is
   * never offered together with them.
   */
  get canEdit(): boolean {
    return this.isOurs && (this.detail?.status === refused || this.detail?.status === revoke);
  }

  /** Why the reviewer has refused the sheet. */
  get refusal(): string {
    // Only the last log step is read. If it has no comment, the prefix stands alone.
    return this.detail?.status === refused ? `审核驳回：${lastStep(this.detail.logs)?.comment ?? ""}` : "";
  }

  /** The store rooms to choose from. Once there are counts, the room can't be changed. */
  get pharmacies(): PharmacyListItem[] {
    return this.isCreate && !this.detail?.list.length ? this.rooms.choicesFor("enableCheckInOnlyView") : [];
  }

  private get isOurs(): boolean {
    return !this.isCreate && this.detail?.organ?.id === userCenter.clinic?.clinicId;
  }
}
