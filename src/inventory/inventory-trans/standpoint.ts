import type { PharmacyListItem } from "@/data/goods/pharmacy";
import { userCenter } from "@/user-center/user-center";
import { awaitsIssuer, InventoryTransStatusType, InventoryTransType, locksStock } from "./data/transfer-codes";
import type { InventoryTransOrderDetail } from "./data/transfer-orders";

/**
 * On which side of a transfer the employee is. Between clinics this depends on his clinic, within a clinic on his store
 * room.
 */
export class Standpoint {
  constructor(
    readonly order: InventoryTransOrderDetail,
    private readonly here: PharmacyListItem | undefined,
  ) {}

  get isTransOut(): boolean {
    return this.isOurs(this.order.fromOrgan?.id, this.order.outPharmacy);
  }

  get isTransIn(): boolean {
    return this.isOurs(this.order.toOrgan?.id, this.order.inPharmacy);
  }

  get canConfirmOut(): boolean {
    return awaitsIssuer(this.order.status) && this.isTransOut;
  }

  get canReview(): boolean {
    return this.order.status === InventoryTransStatusType.waitVerify && !!userCenter.clinic?.isChainAdminClinic;
  }

  get canConfirmIn(): boolean {
    return this.order.status === InventoryTransStatusType.waitInStock && this.isTransIn;
  }

  get waitsForUs(): boolean {
    return this.canConfirmOut || this.canReview || this.canConfirmIn;
  }

  /** Whether the order is waiting for this clinic, in any of its store rooms. */
  get waitsForClinic(): boolean {
    const { status, fromOrgan, toOrgan, isInStore } = this.order;
    const clinicId = userCenter.clinic?.clinicId;
    // within a clinic, the service may name only the store rooms
    const unnamed = isInStore ? clinicId : undefined;
    const { fromOrganId = fromOrgan?.id ?? unnamed, toOrganId = toOrgan?.id ?? unnamed } = this.order;
    if (awaitsIssuer(status)) return fromOrganId === clinicId;
    return this.canReview || (status === InventoryTransStatusType.waitInStock && toOrganId === clinicId);
  }

  /** Whether the employee sees all store rooms, and has to choose the one that the order is waiting for. */
  get waitsForRoom(): boolean {
    return this.order.isInStore && !this.here && this.waitsForClinic;
  }

  /** Whether the order can be revoked. Its creator can do so while it is waiting for somebody else. */
  get canRevoke(): boolean {
    const { status, type } = this.order;
    const isAuthor = type === InventoryTransType.transIn ? this.isTransIn : this.isTransOut;
    return isAuthor && (awaitsIssuer(status) || locksStock(status)) && !this.waitsForUs;
  }

  /** Whether to show the stock of both sides, which helps to request goods and to decide on requests. */
  get showOrganStock(): boolean {
    const { id, status, type, isInStore } = this.order;
    if (!id) return !isInStore && this.isTransIn;
    if (type !== InventoryTransType.transIn) return false;
    return status === InventoryTransStatusType.waitVerify || (awaitsIssuer(status) && !this.isTransOut);
  }

  private isOurs(clinicId: string | undefined, pharmacy: PharmacyListItem | undefined): boolean {
    const isOurClinic = clinicId === userCenter.clinic?.clinicId;
    if (!this.order.isInStore) return !!clinicId && isOurClinic;
    // store rooms of a head office can have the same numbers, so the clinic is compared too
    return (!clinicId || isOurClinic) && pharmacy?.no !== undefined && pharmacy.no === this.here?.no;
  }
}
