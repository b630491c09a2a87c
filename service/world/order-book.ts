import { InventoryApiErrorCode } from "../../src/inventory/data/inventory-codes";
import { ClinicNodeType } from "../../src/user-center/clinic-codes";
import { found, ServiceError } from "../http";
import { newId } from "../ids";
import type { Clinic } from "./people";
import type { World } from "./world";

export interface BookedOrder<Status = number> {
  id: string;
  orderNo: string;
  chainId: string;
  clinicId: string;
  status: Status;
  createdUserId: string;
  created: Date;
  lastModified: Date;
  logs: { id: string; action: string; comment: string; creatorId: string; createdDate: Date }[];
}

export const isHeadOffice = ({ nodeType }: Clinic) => nodeType === ClinicNodeType.chainAdmin;

export const changedMeanwhile = () =>
  new ServiceError(409, "单据状态已变化，请刷新后重试", InventoryApiErrorCode.alreadyUpdate);

/** The store's orders of one kind, with their history. */
export abstract class OrderBook<Order extends BookedOrder> {
  protected readonly orders: Order[] = [];

  constructor(
    protected readonly world: World,
    /** what messages call such an order */
    private readonly name: string,
  ) {}

  /** The latest first. A head office sees those of all its clinics. */
  of(clinic: Clinic): Order[] {
    // filter makes a new array, so sorting leaves the stored orders in place. Orders created at
    // the same moment keep their stored sequence, as sort is stable.
    return this.orders
      .filter(({ chainId, clinicId }) =>
        isHeadOffice(clinic) ? chainId === clinic.chainId : clinicId === clinic.clinicId,
      )
      .sort((a, b) => b.created.getTime() - a.created.getTime());
  }

  /**
   * An order outside the clinic's view is reported exactly like one that doesn't exist. The id is
   * compared strictly, so a number never matches.
   */
  find(clinic: Clinic, id: unknown): Order {
    return found(
      this.of(clinic).find((order) => order.id === id),
      `${this.name}不存在`,
    );
  }

  /** Whether an order waits for somebody of this clinic. */
  abstract isWaitingFor(clinic: Clinic, order: Order): boolean;

  todoCount(clinic: Clinic): number {
    return this.of(clinic).filter((order) => this.isWaitingFor(clinic, order)).length;
  }

  protected requireStatus(order: Order, status: Order["status"]): void {
    // Has to run before the order is altered, since nothing is rolled back on a throw.
    if (order.status !== status) throw changedMeanwhile();
  }

  protected log(order: Order, creatorId: string, action: string, comment: unknown = ""): void {
    // The entry below reuses this Date, so the order's last change and its newest log entry agree
    // to the millisecond.
    order.lastModified = this.world.now();
    order.logs.push({
      id: newId(),
      action,
      comment: String(comment ?? ""),
      creatorId,
      createdDate: order.lastModified,
    });
  }
}
