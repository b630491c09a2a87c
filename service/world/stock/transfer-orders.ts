/*
 * Takes a transfer order from its request to the arrival of the goods. A request waits for the
 * issuing side in confirmOut, may then need the head office's review, and ends with confirmIn; an
 * order created by the issuing side skips the first step. The status decides which call is
 * accepted next and whose turn it is. TransferLines reads, reserves and moves the goods, while
 * reservations are kept in Stock under the order's id. An order must therefore finish through end,
 * which releases what it still holds.
 */
import {
  awaitsIssuer,
  InventoryTransMode,
  InventoryTransStatusType,
  InventoryTransType,
  locksStock,
} from "../../../src/inventory/inventory-trans/data/transfer-codes";
import { found, type Json, requiredText, ServiceError } from "../../http";
import { newId } from "../../ids";
import { type Clinic, People } from "../people/people";
import type { Session } from "../people/sessions";
import type { World } from "../world";
import { ChainReviews } from "./chain-reviews";
import { exampleTransfers } from "./example-transfers";
import { type BookedOrder, changedMeanwhile, isHeadOffice, OrderBook } from "./order-book";
import { OrderDrafts } from "./order-drafts";
import { Stock } from "./stock";
import { batchRequests, quantitiesOf } from "./stock-out-lines";
import { type TransferLine, TransferLines, type TransferSide } from "./transfer-lines";

const { waitConfirm, waitConfirmI, waitVerify, waitInStock, complete, refuse, withDraw } = InventoryTransStatusType;
const { transIn, transOut } = InventoryTransType;

/** `clinicId` is the clinic that created the order. */
export interface TransferOrder extends BookedOrder<InventoryTransStatusType> {
  /**
   * as seen by the creating clinic: transOut if it sends the goods, transIn if it asks for them
   */
  type: InventoryTransType;
  from: TransferSide;
  to: TransferSide;
  remark: string;
  /** the originally requested lines */
  asked: TransferLine[];
  /**
   * the lines to be reserved and moved; issue replaces them with lines that each name a batch
   */
  lines: TransferLine[];
}

/**
 * Derived from the two sides, not stored: the same clinic on both sides means a transfer between
 * its store rooms.
 */
export const modeOf = ({ from, to }: TransferOrder): InventoryTransMode =>
  from.clinicId === to.clinicId ? InventoryTransMode.inStoreTransfer : InventoryTransMode.interStoreTransfer;

/** The type of a new order or draft, which tells whether the clinic sends or receives the goods. */
export function typeOf(clinicId: string, request: Json): InventoryTransType {
  const isInStore = request.transType === InventoryTransMode.inStoreTransfer;
  // In a transfer within one clinic, that clinic is on both sides, so the store room the user
  // works in decides. With current room 2 and issuing room 2 the result is transOut; with issuing
  // room 1 it is transIn.
  const issues = isInStore
    ? request.currentPharmacyNo === request.transOutPharmacyNo
    : request.fromOrganId === clinicId;
  return issues ? transOut : transIn;
}

export class TransferDrafts extends OrderDrafts {}

/**
 * Transfers to another clinic or store room. The goods are reserved when the issuing side agrees, and moved when they
 * arrive.
 */
export class TransferOrders extends OrderBook<TransferOrder> {
  private readonly lines: TransferLines;

  /**
   * Nothing called here may ask the world for TransferOrders: World.store records a store only
   * after its constructor returns, so it would start building a second one.
   */
  constructor(world: World) {
    super(world, "调拨单");
    this.lines = world.store(TransferLines);
    // The callback reads the orders when it is called, so it also covers those submitted later.
    world.store(Stock).repackAlso((goodsId) =>
      quantitiesOf(
        this.orders.flatMap(({ asked, lines }) => [...asked, ...lines]),
        goodsId,
      ),
    );
    for (const order of exampleTransfers(world)) {
      this.orders.push({ ...order, orderNo: this.nextNo() });
      // Example orders don't pass through issue, so their goods are reserved here.
      if (locksStock(order.status)) this.lines.lock(order.id, order.from, order.lines);
    }
  }

  /**
   * Both sides see the order. issue also calls this with the chain's id, which serves as the
   * clinic id of the head office.
   */
  protected override concerns(clinicId: string, { from, to }: TransferOrder): boolean {
    return from.clinicId === clinicId || to.clinicId === clinicId;
  }

  /**
   * A review is up to the head office, which need not be one of the sides. Otherwise the issuer
   * acts first and the receiver last.
   */
  override isWaitingFor(clinic: Clinic, { status, from, to }: TransferOrder): boolean {
    if (status === waitVerify) return isHeadOffice(clinic);
    return awaitsIssuer(status)
      ? from.clinicId === clinic.clinicId
      : status === waitInStock && to.clinicId === clinic.clinicId;
  }

  todoCounts(clinic: Clinic) {
    const waiting = this.of(clinic).filter((order) => this.isWaitingFor(clinic, order));
    return {
      inTodoCount: waiting.filter(({ status }) => status === waitInStock).length,
      outTodoCount: waiting.filter(({ status }) => awaitsIssuer(status)).length,
      reviewTodoCount: waiting.filter(({ status }) => status === waitVerify).length,
    };
  }

  /**
   * Creates an order. The draft is removed only once the order is in the list, so a refused
   * request leaves it in place.
   */
  submit({ clinic, employee }: Session, request: Json, seesCosts: boolean): TransferOrder {
    const { transOrderDraftId, forceSubmit } = request;
    const drafts = this.world.store(TransferDrafts);
    if (transOrderDraftId) drafts.find(clinic.clinicId, transOrderDraftId);
    const now = this.world.now();
    // The status set here lasts only for requests, because issue overwrites it when the creator
    // sends the goods. waitConfirmI marks a request from the head office, whose lines the issuer
    // can't change.
    const order: TransferOrder = {
      id: newId(),
      orderNo: this.nextNo(),
      chainId: clinic.chainId,
      clinicId: clinic.clinicId,
      type: typeOf(clinic.clinicId, request),
      status: isHeadOffice(clinic) ? waitConfirmI : waitConfirm,
      ...this.sides(clinic, request),
      remark: String(request.comment?.[0]?.content ?? ""),
      createdUserId: employee.id,
      created: now,
      lastModified: now,
      logs: [],
      asked: [],
      lines: [],
    };
    // Only a missing count is refused here; 0 passes this check.
    if (request.list?.some((line: Json) => line.applicationPackageCount === undefined))
      throw new ServiceError(400, "请填写申请数量");
    const lines = this.readLines(order, request, seesCosts);
    // The creator is the issuing side, so submitting counts as its agreement and reserves the
    // goods at once. forceSubmit then allows expired batches; for a request it skips the shortage
    // warning instead.
    if (order.type === transOut) this.issue(order, order.from, lines, !!forceSubmit);
    else {
      // only the issuing side can choose batches and prices
      order.lines = lines.map(({ id, goodsId, pieces, loose }) => ({ id, goodsId, pieces, loose }));
      if (!forceSubmit) this.lines.warnOfShortage(order.from, order.lines);
    }
    // Both fields share one array until confirmOut. There issue assigns a new array to lines, so
    // asked keeps the request: 5 pieces cut from two batches as 3 and 2 become two lines, while
    // asked still has one.
    order.asked = order.lines;
    this.log(order, employee.id, "创建单据");
    this.orders.push(order);
    if (transOrderDraftId) drafts.remove(clinic.clinicId, transOrderDraftId);
    return order;
  }

  confirmOut(session: Session, id: string, request: Json, seesCosts: boolean): TransferOrder {
    const isFixed = this.find(session.clinic, id).status === waitConfirmI;
    const order = this.waiting(session, id, isFixed ? waitConfirmI : waitConfirm, request);
    // Anything but a literal true counts as a refusal, even a missing value.
    if (request.pass !== true) return this.refuse(session, order, "驳回", request);
    if (batchRequests(request.list).some(({ id, stockId }) => !id && !stockId))
      throw new ServiceError(400, "调拨批次不存在");
    const lines = isFixed ? order.lines : this.readLines(order, request, seesCosts);
    // Only the goods are compared, so the issuer may change quantities, leave goods out or split
    // them over several lines.
    if (lines.some((line) => !order.asked.some(({ goodsId }) => goodsId === line.goodsId)))
      throw new ServiceError(400, "不能添加未申请的药品");
    // an expired batch is sent only where the issuing side has picked it
    this.issue(order, this.chosenRoom(session, order, order.from, request.transOutPharmacyNo), lines, true);
    this.log(order, session.employee.id, "确认调出", request.comment);
    return order;
  }

  review(session: Session, id: string, request: Json): TransferOrder {
    const order = this.waiting(session, id, waitVerify, request);
    if (request.pass !== true) return this.refuse(session, order, "审核不通过", request);
    // The goods have been reserved since issue, so approval changes nothing but the status.
    order.status = waitInStock;
    this.log(order, session.employee.id, "审核通过", request.comment);
    return order;
  }

  confirmIn(session: Session, id: string, request: Json): TransferOrder {
    const order = this.waiting(session, id, waitInStock, request);
    if (request.pass !== true) return this.refuse(session, order, "取消入库", request);
    const to = this.chosenRoom(session, order, order.to, request.transInPharmacyNo);
    // The move comes before end, because it withdraws under the order's id and end drops the
    // reservation kept under that id. If it throws, the order keeps its side and status.
    this.lines.move(order.id, order.from, to, order.lines);
    order.to = to;
    this.end(order, complete);
    this.log(order, session.employee.id, "确认入库", request.comment);
    return order;
  }

  /**
   * The creating clinic can take an order back until it has ended, even after the goods were
   * reserved. The other side can find the order too, hence the separate check of the creator.
   */
  revoke({ clinic, employee }: Session, id: string): TransferOrder {
    const order = this.find(clinic, id);
    if (!awaitsIssuer(order.status) && !locksStock(order.status)) throw changedMeanwhile();
    if (order.clinicId !== clinic.clinicId) throw new ServiceError(403, "只有申请方可以撤回该单据");
    this.end(order, withDraw);
    this.log(order, employee.id, "撤回");
    return order;
  }

  private sides(clinic: Clinic, request: Json): Pick<TransferOrder, "from" | "to"> {
    const isInStore = request.transType === InventoryTransMode.inStoreTransfer;
    const side = (organId: unknown, no: unknown): TransferSide => {
      // Within one clinic the ids in the request are ignored. A clinic of another chain is
      // reported as if it didn't exist.
      const named = isInStore ? clinic : this.world.store(People).clinic(String(organId));
      const organ = found(named?.chainId === clinic.chainId ? named : undefined, "门店不存在");
      return { clinicId: organ.clinicId, pharmacyNo: this.roomNo(organ, no) };
    };
    const from = side(request.fromOrganId, request.transOutPharmacyNo);
    const to = side(request.toOrganId, request.transInPharmacyNo);
    // Between clinics a store room may stay open, since chosenRoom can fill it in later. The
    // creator must be one of the sides, even if it is the head office.
    if (isInStore) {
      if (from.pharmacyNo === undefined || to.pharmacyNo === undefined) throw new ServiceError(400, "请选择库房");
      if (from.pharmacyNo === to.pharmacyNo) throw new ServiceError(400, "不能选择相同的库房");
    } else if (from.clinicId === to.clinicId) throw new ServiceError(400, "不能选择相同的门店");
    else if (![from.clinicId, to.clinicId].includes(clinic.clinicId)) throw new ServiceError(403, "不能为其他诊所调拨");
    return { from, to };
  }

  /** The store room that a side has chosen. In transfers between clinics, each side can choose it when it confirms. */
  private chosenRoom({ clinic }: Session, order: TransferOrder, side: TransferSide, no: unknown): TransferSide {
    if (modeOf(order) === InventoryTransMode.inStoreTransfer) return side;
    // Without a new choice, the room from the submission stays.
    return { ...side, pharmacyNo: this.roomNo(clinic, no) ?? side.pharmacyNo };
  }

  /** Reads the lines. Only transfers between clinics can have other prices than the cost. */
  private readLines(order: TransferOrder, { list }: Json, seesCosts: boolean): TransferLine[] {
    // A price that isn't allowed is ignored, not refused: the line is read without it and so gets
    // the cost.
    const mayDiffer =
      this.world.store(ChainReviews).stockTransDiffPrice === 1 &&
      modeOf(order) === InventoryTransMode.interStoreTransfer;
    return this.lines.read(order.chainId, list, seesCosts && mayDiffer);
  }

  /** Reserves the goods. The order then needs the head office's approval, unless that is one of the two sides. */
  private issue(order: TransferOrder, from: TransferSide, lines: readonly TransferLine[], mayBeExpired: boolean): void {
    // settle throws if goods are short, so it runs before the order is changed. The lock needs its
    // result, because only those lines name their batches.
    order.lines = this.lines.settle(from, lines, mayBeExpired);
    order.from = from;
    this.lines.lock(order.id, from, order.lines);
    // With reviews switched on, a transfer from one branch to another gets waitVerify, but one to
    // or from the head office goes straight to waitInStock.
    const isBetweenBranches =
      modeOf(order) === InventoryTransMode.interStoreTransfer && !this.concerns(order.chainId, order);
    order.status =
      isBetweenBranches && this.world.store(ChainReviews).stockTransChainReview === 1 ? waitVerify : waitInStock;
  }

  private refuse({ employee }: Session, order: TransferOrder, action: string, { comment }: Json): TransferOrder {
    // The reason is checked before end, so a refusal without one leaves the order and its
    // reservation as they were.
    this.log(order, employee.id, action, requiredText(comment, "请输入原因"));
    this.end(order, refuse);
    return order;
  }

  /**
   * Also called for requests that never reserved anything, so unlock has to accept an order id it
   * doesn't know.
   */
  private end(order: TransferOrder, status: InventoryTransStatusType): void {
    order.status = status;
    this.world.store(Stock).unlock(order.id);
  }

  /**
   * Counts the orders in the list: with 3 orders the next number is DB000004. Orders must stay in
   * the list after they end, or numbers would repeat. Above 999999 the number just gets longer.
   */
  private nextNo(): string {
    return `DB${String(this.orders.length + 1).padStart(6, "0")}`;
  }
}
