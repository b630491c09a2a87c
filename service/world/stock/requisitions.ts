/*
 * Takes requisitions and their returns from submission to completion. `submit` builds an order and
 * either leaves it for review or passes it to `start`, from which `issue` reserves the goods and
 * `complete` moves them. Each of these skips the confirmations that the order doesn't need.
 * `review`, `confirmOut` and `confirmIn` share `answer`, which goes on to the next step or drops
 * the order. Returns are linked to the items they came from, so finishing or dropping a return
 * also affects the original order.
 */
import {
  InventoryReceptionOrderStatus,
  InventoryReceptionOrderType,
  isWrittenByGiver,
} from "../../../src/inventory/inventory-reception/data/reception-codes";
import { ClinicNodeType } from "../../../src/user-center/clinic-codes";
import { type Json, requiredText, ServiceError } from "../../http";
import { newId } from "../../ids";
import { type Clinic, type Member, People } from "../people/people";
import type { World } from "../world";
import { ChainReviews } from "./chain-reviews";
import { playExampleRequisitions } from "./example-requisitions";
import { type BookedOrder, changedMeanwhile, isHeadOffice, OrderBook } from "./order-book";
import { OrderDrafts } from "./order-drafts";
import { leftToReturn, type RequisitionItem, RequisitionItems } from "./requisition-items";
import { Stock, type StoreRoom } from "./stock";
import { quantitiesOf, StockOutLines } from "./stock-out-lines";

const { waitAudit, waitOutConfirm, waitInConfirmed, completed, refused, revoke, refund } =
  InventoryReceptionOrderStatus;
const { receiveIn, receiveOut, receiveReIn, receiveReOut } = InventoryReceptionOrderType;

export interface RequisitionContent {
  /** undefined if a department returns the goods */
  from?: StoreRoom | undefined;
  /** undefined if a department receives the goods, which then leave the stock */
  to?: StoreRoom | undefined;
  receiveDepartmentId?: string | undefined;
  toUserId?: string | undefined;
  items: RequisitionItem[];
  /** for returns: the original order */
  source?: Requisition | undefined;
}

export interface Requisition extends BookedOrder<InventoryReceptionOrderStatus>, RequisitionContent {
  type: InventoryReceptionOrderType;
  remark: string;
  /** the originally requested items */
  asked: RequisitionItem[];
}

export class RequisitionDrafts extends OrderDrafts {}

/**
 * Returns themselves fail the type check, so they can't be returned again. With 100 pieces
 * received and 60 in returns, 40 are left and the order still qualifies.
 */
export const canBeReturned = ({ type, status, items }: Requisition) =>
  (type === receiveIn || type === receiveOut) && status === completed && items.some((item) => leftToReturn(item) > 0);

/**
 * Requisitions between a clinic's store rooms or departments. The goods are reserved when the issuing side agrees, and
 * moved when the receiving side does. Departments have no stock and needn't agree.
 */
export class Requisitions extends OrderBook<Requisition> {
  private readonly items: RequisitionItems;

  constructor(world: World) {
    super(world, "领用单");
    this.items = world.store(RequisitionItems);
    // Both lists need the correction, because `issue` replaces `items` with items per batch while
    // `asked` keeps the request.
    world.store(Stock).repackAlso((goodsId) =>
      quantitiesOf(
        this.orders.flatMap(({ asked, items }) => [...asked, ...items]),
        goodsId,
      ),
    );
    // Stays last, because the examples receive this object and need its fields to be set.
    playExampleRequisitions(world, this);
  }

  override isWaitingFor(clinic: Clinic, { status, clinicId }: Requisition): boolean {
    if (status === waitAudit) return isHeadOffice(clinic);
    // Both store rooms belong to the same clinic, so it confirms the issue as well as the receipt.
    return (status === waitOutConfirm || status === waitInConfirmed) && clinicId === clinic.clinicId;
  }

  submit({ clinic, employee }: Member, request: Json): Requisition {
    const type = Number(request.type);
    const draftId = request.receptionOrderDraftId;
    const drafts = this.world.store(RequisitionDrafts);
    // refuses if a colleague has already submitted the draft
    if (draftId) drafts.find(clinic.clinicId, draftId);
    const isReturn = type === receiveReIn || type === receiveReOut;
    if (!isReturn && type !== receiveIn && type !== receiveOut) throw new ServiceError(400, "领用类型有误");
    const content = isReturn ? this.readReturn(clinic, request) : this.readRequisition(clinic, request);
    const { from, to, items } = content;
    // The side that writes the order must be a store room: `from` if the giver writes it,
    // otherwise `to`.
    if (!(isWrittenByGiver(type) ? from : to)) throw new ServiceError(400, "请选择库房");
    if (from) this.world.store(StockOutLines).requireStock(from, items, isReturn || !!request.forceSubmit);
    const now = this.world.now();
    // Requisitions and returns share one sequence: after 11 orders of either kind, the next is
    // LY000012 or LT000012. Dropped orders stay in the list, so their numbers aren't reused.
    const order: Requisition = {
      ...content,
      id: newId(),
      orderNo: `${isReturn ? "LT" : "LY"}${String(this.orders.length + 1).padStart(6, "0")}`,
      chainId: clinic.chainId,
      clinicId: clinic.clinicId,
      type,
      status: waitAudit,
      remark: String(request.comment ?? ""),
      asked: items,
      createdUserId: employee.id,
      created: now,
      lastModified: now,
      logs: [],
    };
    const isReviewed =
      clinic.nodeType === ClinicNodeType.chainSub && this.world.store(ChainReviews).stockReceptionChainReview === 1;
    this.orders.push(order);
    // noted on the item, so that it can't be returned twice
    for (const item of items) if (item.source) item.source.returns = [...(item.source.returns ?? []), item];
    // The returns must be noted before this. A department's return can complete right here, and
    // `complete` then checks what is left of the original order.
    if (!isReviewed) this.start(order);
    this.log(order, employee.id, "创建单据");
    // Comes last, so that a submission that fails on the way keeps its draft.
    if (draftId) drafts.remove(clinic.clinicId, draftId);
    return order;
  }

  review(member: Member, id: string, request: Json): Requisition {
    return this.answer(member, id, request, waitAudit, ["审核通过", "审核不通过"], (order) => this.start(order));
  }

  confirmOut(member: Member, id: string, request: Json): Requisition {
    return this.answer(member, id, request, waitOutConfirm, ["确认出库", "驳回"], (order) => {
      const { source, chainId, asked } = order;
      // A return goes out exactly as requested, since its items are tied to the received ones. For
      // other orders the issuer may send a list with smaller quantities or chosen batches.
      this.issue(order, source || !request.list ? asked : this.items.readIssue(chainId, asked, request.list));
    });
  }

  confirmIn(member: Member, id: string, request: Json): Requisition {
    return this.answer(member, id, request, waitInConfirmed, ["确认入库", "驳回"], (order) => this.complete(order));
  }

  revoke({ clinic, employee }: Member, id: string): Requisition {
    const order = this.find(clinic, id);
    if (!isOpen(order)) throw changedMeanwhile();
    // Needed because `find` also gives a head office the orders of its other clinics.
    if (order.clinicId !== clinic.clinicId) throw new ServiceError(403, "只有申请方可以撤回该单据");
    this.drop(order, revoke);
    this.log(order, employee.id, "撤回");
    return order;
  }

  private answer(
    { clinic, employee }: Member,
    id: string,
    request: Json,
    status: InventoryReceptionOrderStatus,
    [yes, no]: [string, string],
    goOn: (order: Requisition) => void,
  ): Requisition {
    // `waiting` reads the version under another name. It checks status, permission and version
    // before anything changes.
    const order = this.waiting({ clinic }, id, status, { lastModifiedDate: request.lastModified });
    // Only the number 1 agrees. Any other value is a refusal and needs a reason.
    const isPassed = request.pass === 1;
    const comment = isPassed ? request.comment : requiredText(request.comment, "请输入原因");
    if (isPassed) goOn(order);
    else this.drop(order, refused);
    // Logging also renews `lastModified`, so a second answer based on the old version is refused.
    this.log(order, employee.id, isPassed ? yes : no, comment);
    return order;
  }

  /**
   * Goods from a department have no issuing room, so they are booked at once. If the giver wrote
   * the order, that already counts as consent and the goods are reserved. Otherwise the giver has
   * to confirm first.
   */
  private start(order: Requisition): void {
    if (!order.from) this.complete(order);
    else if (isWrittenByGiver(order.type)) this.issue(order, order.asked);
    else order.status = waitOutConfirm;
  }

  private issue(order: Requisition, items: RequisitionItem[]): void {
    // One requested item can become several: 30 pieces may be locked as 20 from one batch and 10
    // from another. Returns keep their item objects, which `drop` relies on. `from` is set, as
    // `start` has already completed orders without it.
    order.items = this.items.lock(order.id, order.from!, items);
    if (order.to) order.status = waitInConfirmed;
    else this.complete(order);
  }

  private complete(order: Requisition): void {
    const { id, from, to, items, source } = order;
    this.items.move(id, from, to, items);
    order.status = completed;
    // Unfinished returns also count as returned, so nothing left isn't enough. If 60 of 100 pieces
    // are back and a return of 40 is still open, the original stays completed until that one is
    // done. This order's own status must be set before, or it would count as open itself.
    if (source && !canBeReturned(source) && !this.orders.some((other) => other.source === source && isOpen(other)))
      source.status = refund;
  }

  private drop(order: Requisition, status: InventoryReceptionOrderStatus): void {
    this.world.store(Stock).unlock(order.id);
    // Gives the quantity back to the original order: after a refused return of 60 out of 100
    // pieces, all 100 can be returned again. Items are compared by identity.
    for (const { source } of order.items)
      if (source) source.returns = source.returns?.filter((item) => !order.items.includes(item));
    order.status = status;
  }

  private readRequisition(clinic: Clinic, request: Json): RequisitionContent {
    const { clinicId, chainId } = clinic;
    const { outPharmacyNo, inPharmacyNo, receiveDepartmentId, toUserId } = request;
    const [from, to] = [outPharmacyNo, inPharmacyNo]
      .map((no) => this.roomNo(clinic, no))
      .map((pharmacyNo) => (pharmacyNo === undefined ? undefined : { clinicId, pharmacyNo }));
    if (!from) throw new ServiceError(400, "请选择出库库房");
    if (from.pharmacyNo === to?.pharmacyNo) throw new ServiceError(400, "不能选择相同的库房");
    const people = this.world.store(People);
    // Goods for a department or a named person need one of that person's own departments. Between
    // store rooms without a person, any department of the clinic will do. An unknown person has
    // none and is refused below.
    const departments =
      !to || toUserId
        ? (people.member(toUserId, clinicId)?.departments ?? [])
        : people.departments.filter((own) => own.clinicId === clinicId);
    // A transfer between store rooms that names neither person nor department skips this check.
    if ((!to || toUserId || receiveDepartmentId) && !departments.some(({ id }) => id === receiveDepartmentId))
      throw new ServiceError(400, "请选择领用人");
    return { from, to, receiveDepartmentId, toUserId, items: this.items.read(chainId, request.list) };
  }

  private readReturn(clinic: Clinic, request: Json): RequisitionContent {
    const source = this.find(clinic, request.receptSourceOrderId);
    if (source.clinicId !== clinic.clinicId) throw new ServiceError(403, "不能退回其他诊所的领用单");
    if (!canBeReturned(source)) throw new ServiceError(400, "该领用单没有可退回的商品");
    const { from, to, receiveDepartmentId, toUserId } = source;
    const items = this.items.readReturn(clinic.chainId, source.items, request.list);
    // The sides are swapped: goods that went from room 0 to room 1 come back from 1 to 0. If a
    // department received them, `to` was undefined, so the return has no `from`.
    return { source, from: to, to: from, receiveDepartmentId, toUserId, items };
  }
}

/**
 * In these statuses goods may be reserved but haven't moved, so the order can still be dropped.
 */
const isOpen = ({ status }: Requisition) => [waitAudit, waitOutConfirm, waitInConfirmed].includes(status);
