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
  createdUserId: string;
  created: Date;
  lastModified: Date;
  logs: { id: string; action: string; comment: string; creatorId: string; createdDate: Date }[];
}

export const isHeadOffice = ({ nodeType }: Clinic) => nodeType === ClinicNodeType.chainAdmin;

export const changedMeanwhile = () =>
  new ServiceError(400, "单据状态已变化，请刷新后重试", InventoryApiErrorCode.alreadyUpdate);

/** An error that lists all problems of an order by goods. */
export const faulty = (errorTitle: string, errorList: { name: string; msgs: string[] }[]) =>
  new ServiceError(400, errorTitle, InventoryApiErrorCode.goodsStockSummaryErrorCode, { errorTitle, errorList });

/** The store's orders of one kind, with their history. */
export abstract class OrderBook<Order extends BookedOrder> {
  protected readonly orders: Order[] = [];

  constructor(
    protected readonly world: World,
    /** the name of this kind of order in messages */
    private readonly name: string,
  ) {}

  /** The orders that a clinic can see, the latest first. A head office sees those of all its clinics. */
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

  /** Whether an order is waiting for this clinic. */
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

  /** Finds an order that is waiting for this clinic. Refuses if it has changed since the client read it. */
  protected waiting({ clinic }: Pick<Session, "clinic">, id: string, status: Order["status"], request: Json): Order {
    const order = this.find(clinic, id);
    this.requireStatus(order, status);
    if (!this.isWaitingFor(clinic, order)) throw new ServiceError(403, "您没有处理该单据的权限");
    if (new Date(request.lastModifiedDate).getTime() !== order.lastModified.getTime()) throw changedMeanwhile();
    return order;
  }

  /** Checks the store room that a request names, if there is one. */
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
