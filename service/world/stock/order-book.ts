import { InventoryApiErrorCode } from "../../../src/inventory/data/inventory-codes";
import { ClinicNodeType } from "../../../src/user-center/clinic-codes";
import { found, type Json, ServiceError } from "../../http";
import { newId } from "../../ids";
import type { Clinic } from "../people/people";
import type { Session } from "../people/sessions";
import type { World } from "../world";
import { Pharmacies } from "./pharmacies";

export interface BookedOrder<Status = number> {
  id: string;
  orderNo: string;
  chainId: string;
  clinicId: string;
  status: Status;
  /** what the device called it while it was written */
  localDraftId?: unknown;
  createdUserId: string;
  created: Date;
  lastModified: Date;
  logs: { id: string; action: string; comment: string; creatorId: string; createdDate: Date }[];
}

export const isHeadOffice = ({ nodeType }: Clinic) => nodeType === ClinicNodeType.chainAdmin;

export const changedMeanwhile = () =>
  new ServiceError(409, "单据状态已变化，请刷新后重试", InventoryApiErrorCode.alreadyUpdate);

/** Tells all that is wrong with an order, goods by goods. */
export const faulty = (errorTitle: string, errorList: { name: string; msgs: string[] }[], status: 400 | 409 = 400) =>
  new ServiceError(status, errorTitle, InventoryApiErrorCode.goodsStockSummaryErrorCode, { errorTitle, errorList });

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
    return this.orders
      .filter((order) =>
        isHeadOffice(clinic) ? order.chainId === clinic.chainId : this.concerns(clinic.clinicId, order),
      )
      .sort((a, b) => b.created.getTime() - a.created.getTime());
  }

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

  protected concerns(clinicId: string, order: Order): boolean {
    return order.clinicId === clinicId;
  }

  protected requireStatus(order: Order, status: Order["status"]): void {
    if (order.status !== status) throw changedMeanwhile();
  }

  /** An order that waits for this clinic, and is as the request has seen it. */
  protected waiting({ clinic }: Pick<Session, "clinic">, id: string, status: Order["status"], request: Json): Order {
    const order = this.find(clinic, id);
    this.requireStatus(order, status);
    if (!this.isWaitingFor(clinic, order)) throw new ServiceError(403, "您没有处理该单据的权限");
    if (new Date(request.lastModifiedDate).getTime() !== order.lastModified.getTime()) throw changedMeanwhile();
    return order;
  }

  /** What a device sends twice stays one order. */
  requireNew(clinic: Clinic, { localDraftId }: Json): void {
    const made = localDraftId && this.of(clinic).find((order) => order.localDraftId === localDraftId);
    if (made) throw new ServiceError(409, `该单据已提交，单号${made.orderNo}`, InventoryApiErrorCode.submitted);
  }

  /** The store room that a request names, if any. */
  protected roomNo({ clinicId }: Clinic, no: unknown): number | undefined {
    if (no === undefined || no === null) return undefined;
    const rooms = this.world.store(Pharmacies).stockedBy(clinicId);
    return found(
      rooms.find((room) => room.no === Number(no)),
      "库房不存在",
    ).no;
  }

  protected log(order: Order, creatorId: string, action: string, comment: unknown = ""): void {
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
