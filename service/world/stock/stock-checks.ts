/*
 * Records the stock checks of store rooms and corrects the stock by the differences they found.
 * submit reads the lines with StockCounts, compares them with the recorded stock and hands them to
 * add, which books the check at once unless the head office or a drugstore's manager has to
 * approve it. A waiting check is later booked or refused by review, or withdrawn by revoke.
 * Booking changes the stock and also rewrites the counted lines that the order holds, while a
 * refused or revoked check leaves both as they were.
 */
import { InventoryCheckDetailStatus } from "../../../src/inventory/data/inventory-codes";
import type { CheckScope } from "../../../src/inventory/inventory-check/data/check-codes";
import { ClinicNodeType, HisType } from "../../../src/user-center/clinic-codes";
import { type Json, ServiceError } from "../../http";
import { newId } from "../../ids";
import { type Clinic, isManager } from "../people/people";
import type { Session } from "../people/sessions";
import type { World } from "../world";
import { ChainReviews } from "./chain-reviews";
import { exampleStockChecks } from "./example-stock-checks";
import { type BookedOrder, changedMeanwhile, isHeadOffice, OrderBook } from "./order-book";
import { type OrderDraft, OrderDrafts } from "./order-drafts";
import { Stock, type StoreRoom } from "./stock";
import { type Count, isCounted, quantitiesIn, StockCounts } from "./stock-counts";

const { waitVerify, refused, finish, revoke } = InventoryCheckDetailStatus;

export interface StockCheckOrder extends BookedOrder<InventoryCheckDetailStatus>, StoreRoom {
  type: number;
  comment: string;
  scope?: CheckScope | undefined;
  counted: Count[];
  /** the id that the device gave it */
  clientKey?: string | undefined;
}

export class StockCheckDrafts extends OrderDrafts {
  /** Adds a draft. If the device sends it again, it isn't added twice. */
  override add(session: Pick<Session, "clinic" | "employee">, request: Json): OrderDraft {
    const key = request.orderClientUniqKey;
    // The key is compared with the drafts of this clinic alone. A request without a key matches
    // nothing and becomes a new draft.
    const known = key && this.of(session.clinic.clinicId).find((draft) => draft.request.orderClientUniqKey === key);
    return known || super.add(session, request);
  }
}

/** Reads the scope of a check from the client's form. */
export function readScope(sent: Json | undefined): CheckScope | undefined {
  const texts = (ids: unknown) => (Array.isArray(ids) ? ids.map(String) : []);
  // Without a scope the result is undefined, but a scope without lists gives two empty lists.
  return sent ? { typeId: texts(sent.typeIdList), customTypeId: texts(sent.customTypeIdList) } : undefined;
}

/** Each check of a drugstore is approved by its manager. */
export const isDrugstore = (clinic: Clinic | undefined) => clinic?.hisType === HisType.drumelo;

/**
 * The index starts at 0 and the number at 1: with 12 orders in the list, the next one gets index
 * 12 and PD000013.
 */
const orderNo = (index: number) => `PD${String(index + 1).padStart(6, "0")}`;

/** Stock checks. */
export class StockChecks extends OrderBook<StockCheckOrder> {
  private readonly counts: StockCounts;

  constructor(world: World) {
    super(world, "盘点单");
    this.counts = world.store(StockCounts);
    this.orders.push(...exampleStockChecks(world).map((order, index) => ({ ...order, orderNo: orderNo(index) })));
    // The callback reads the orders when it is called, so checks that are added later are covered
    // too, whatever their status.
    world.store(Stock).repackAlso((goodsId) => this.orders.flatMap(({ counted }) => quantitiesIn(counted, goodsId)));
  }

  isWaitingFor(clinic: Clinic, { status }: StockCheckOrder): boolean {
    return status === waitVerify && (isHeadOffice(clinic) || isDrugstore(clinic));
  }

  /** Whether the check is booked or can still be booked. */
  isValid({ status }: StockCheckOrder): boolean {
    return status !== refused && status !== revoke;
  }

  /**
   * Creates a check. If the device sends it again, it isn't created twice. Lines without a count don't change the
   * stock.
   */
  submit(session: Session, request: Json): StockCheckOrder {
    const { clinicId } = session.clinic;
    const clientKey = request.orderClientUniqKey;
    const known =
      clientKey && this.orders.find((order) => order.clinicId === clinicId && order.clientKey === clientKey);
    // The stored check comes back as it is now, even if it was refused meanwhile, and the new
    // lines aren't read. Counts that are sent again after a refusal therefore need another key.
    if (known) return known;
    const room = this.counts.room(clinicId, request.pharmacyNo);
    const counted = this.counts.read(room, request.list).filter(isCounted);
    // Uncounted lines are gone by now, so a change in their recorded stock doesn't hold up the
    // check. They did pass through read, which refuses the sheet if they overlap with other lines.
    this.counts.requireCurrent(room, counted);
    const comment = String(request.comment ?? "");
    return this.add(session, { ...room, counted, comment, scope: readScope(request.stockCheckScope), clientKey });
  }

  add(
    { clinic, employee }: Session,
    sheet: StoreRoom & Pick<StockCheckOrder, "counted" | "comment" | "scope" | "clientKey">,
  ): StockCheckOrder {
    if (sheet.counted.length === 0) throw new ServiceError(400, "还没有盘点任何商品");
    // This is settled on creation: a check that waits keeps waiting if the setting is turned off
    // later.
    const isReviewed =
      clinic.nodeType === ClinicNodeType.chainSub && this.world.store(ChainReviews).stockCheckChainReview === 1;
    const now = this.world.now();
    const order: StockCheckOrder = {
      ...sheet,
      id: newId(),
      orderNo: orderNo(this.orders.length),
      chainId: clinic.chainId,
      type: 0,
      status: waitVerify,
      createdUserId: employee.id,
      created: now,
      lastModified: now,
      logs: [],
    };
    // Booking comes before the push, so a check whose booking throws isn't added to the list.
    if (!isReviewed && !isDrugstore(clinic)) this.book(order);
    this.log(order, employee.id, "创建单据");
    this.orders.push(order);
    return order;
  }

  review({ clinic, employee, member }: Session, id: string, isPassed: boolean, comment: unknown): StockCheckOrder {
    const order = this.find(clinic, id);
    this.requireStatus(order, waitVerify);
    if (!this.isWaitingFor(clinic, order)) throw new ServiceError(403, "盘点单由总部审核");
    if (isDrugstore(clinic) && !isManager(member)) throw new ServiceError(403, "盘点单由店长审批");
    if (!isPassed && !String(comment ?? "").trim()) throw new ServiceError(400, "请输入审核驳回的原因");
    // A passed check gets its status from book, after the lines are booked.
    if (isPassed) this.book(order);
    else order.status = refused;
    this.log(order, employee.id, isPassed ? "审核通过" : "审核驳回", comment);
    return order;
  }

  revoke({ clinic, employee }: Session, id: string): StockCheckOrder {
    const order = this.own(clinic, id);
    this.requireStatus(order, waitVerify);
    // Here the bare name is the status from the top of the module, not this method.
    order.status = revoke;
    this.log(order, employee.id, "撤回");
    return order;
  }

  /** Checks that a sheet was refused or revoked. Only then can its counts be sent again, as a new check. */
  requireEditable({ clinic }: Session, id: string): void {
    if (this.isValid(this.own(clinic, id))) throw changedMeanwhile();
  }

  private own(clinic: Clinic, id: string): StockCheckOrder {
    const order = this.find(clinic, id);
    if (order.clinicId !== clinic.clinicId) throw new ServiceError(403, "只能处理本诊所的盘点单");
    return order;
  }

  private book(order: StockCheckOrder): void {
    // The order is itself the store room to book in. If 100 pieces were recorded and 90 counted,
    // but another check has taken off 5 since then, the line's recorded stock becomes 95 and 5
    // more pieces are taken off, not 10.
    for (const count of order.counted) this.counts.book(order, count);
    order.status = finish;
  }
}
