/*
 * Creates stock-out orders and carries each one from waiting to booked, refused or revoked. Both
 * ways of submitting end in `add`, which picks the waiting status: an order for the submitter's
 * own clinic waits for the head office, or is booked at once if no review applies, while one for
 * another clinic waits for that clinic. Goods leave the stock in `book` alone, which also stores
 * the batches used and marks the order as passed. Waiting orders reserve nothing, so booking can
 * still fail for lack of stock after a successful submission.
 */
import { InventoryOutStatus, InventoryOutType } from "../../../src/inventory/inventory-out/data/stock-out-codes";
import { ClinicNodeType } from "../../../src/user-center/clinic-codes";
import { type Json, requiredText, ServiceError } from "../../http";
import { newId } from "../../ids";
import { type Clinic, People } from "../people/people";
import type { Session } from "../people/sessions";
import type { World } from "../world";
import { ChainReviews } from "./chain-reviews";
import { exampleStockOutOrders } from "./example-stock-out";
import { type BookedOrder, isHeadOffice, OrderBook } from "./order-book";
import { OrderDrafts } from "./order-drafts";
import { Stock, stockIdOf } from "./stock";
import { StockInLines } from "./stock-in-lines";
import { StockInOrders } from "./stock-in-orders";
import { quantitiesOf, type StockOutLine, StockOutLines } from "./stock-out-lines";

const { waitAgree, waitConfirm, pass, refused, revoke } = InventoryOutStatus;
const { picking, frmLoss, produce, revert } = InventoryOutType;

export interface StockOutOrder extends BookedOrder<InventoryOutStatus> {
  type: InventoryOutType;
  /** undefined means any store room of the clinic */
  pharmacyNo?: number | undefined;
  remark: string;
  /** the department and the employee who receive the goods */
  toOrganId?: string | undefined;
  toUserId?: string | undefined;
  /** for returns: the order of the delivery, and the supplier */
  inOrderId?: string | undefined;
  supplierId?: string | undefined;
  /**
   * Replaced by copies with their `cuts` when the order is booked.
   */
  lines: StockOutLine[];
}

/**
 * `add` spreads this over its defaults, so a field given here wins.
 */
type Content = Pick<StockOutOrder, "clinicId" | "type" | "lines"> & Partial<StockOutOrder>;

export class StockOutDrafts extends OrderDrafts {}

/**
 * Orders for goods that are used, written off or returned to the supplier. The stock changes when an order is booked.
 */
export class StockOutOrders extends OrderBook<StockOutOrder> {
  private readonly lines: StockOutLines;

  constructor(world: World) {
    super(world, "出库单");
    this.lines = world.store(StockOutLines);
    // The callback reads `orders` at the time of the call, so orders added later are converted too
    // when a package size is corrected.
    world.store(Stock).repackAlso((goodsId) =>
      quantitiesOf(
        this.orders.flatMap(({ lines }) => lines),
        goodsId,
      ),
    );
    // The number is worked out before the push, so the first example gets CK000001 and the next
    // CK000002.
    for (const order of exampleStockOutOrders(world)) this.orders.push({ ...order, orderNo: this.nextNo() });
  }

  override isWaitingFor(clinic: Clinic, { status, clinicId }: StockOutOrder): boolean {
    if (status === waitAgree) return isHeadOffice(clinic);
    return status === waitConfirm && clinicId === clinic.clinicId;
  }

  submit(session: Session, giver: Clinic, request: Json): StockOutOrder {
    const { clinic } = session;
    const { outOrderDraftId } = request;
    const type = Number(request.type);
    const drafts = this.world.store(StockOutDrafts);
    // refuses if a colleague has already submitted the draft
    if (outOrderDraftId) drafts.find(clinic.clinicId, outOrderDraftId);
    // Returns aren't accepted here, because they need the delivery that `submitReturn` looks up.
    if (![picking, frmLoss, produce].includes(type)) throw new ServiceError(400, "出库类型有误");
    // The one case across clinics is the head office writing off goods of another clinic.
    if (giver.clinicId !== clinic.clinicId && !(isHeadOffice(clinic) && type === frmLoss))
      throw new ServiceError(403, "不能为其他诊所出库");
    if (type === produce && isHeadOffice(clinic)) throw new ServiceError(403, "总部不能生产出库");
    const room = { clinicId: giver.clinicId, pharmacyNo: this.roomNo(giver, request.pharmacyNo) };
    const receiver = type === picking ? this.receiver(giver, request) : {};
    const lines = this.lines.read(clinic.chainId, request.list);
    // Checked even if the order will only wait. Expired goods can turn up here only through a
    // named batch, since the plan skips expired batches otherwise.
    this.lines.requireStock(room, lines, type === frmLoss || !!request.forceSubmit);
    const order = this.add(session, request, { ...room, ...receiver, type, lines });
    // Removed last, so that a submission that fails leaves the draft in place.
    if (outOrderDraftId) drafts.remove(clinic.clinicId, outOrderDraftId);
    return order;
  }

  submitReturn(session: Session, request: Json): StockOutOrder {
    const deliveries = this.world.store(StockInOrders);
    deliveries.requireMayDeal(session.clinic);
    const source = deliveries.returnSource(session.clinic, request.inOrderId);
    const lines = this.world.store(StockInLines).readReturn(source.lines, request.list);
    // Compares by position, which relies on `readReturn` keeping the order of `request.list`.
    if (lines.some(({ batchId }, index) => request.list[index].stockId !== stockIdOf(batchId)))
      throw new ServiceError(400, "退货的库存不存在");
    const { id: inOrderId, clinicId, pharmacyNo, supplierId } = source;
    return this.add(session, request, {
      type: revert,
      inOrderId,
      clinicId,
      pharmacyNo,
      supplierId,
      lines: lines.map(({ id, goodsId, batchId, pieces, loose, stockInId }) => {
        return { id, goodsId, batchId, pieces, loose, stockInId };
      }),
    });
  }

  /** The clinic confirms goods that the head office wrote off for it. `list` contains changed quantities. */
  confirm(session: Session, id: string, request: Json, list?: unknown): StockOutOrder {
    const order = this.waiting(session, id, waitConfirm, request);
    // If the changed quantities are refused or the stock is too low, this throws before the order
    // is touched, and it stays waiting.
    this.book(session.clinic, order, list === undefined ? order.lines : this.lines.recount(order.lines, list));
    this.log(order, session.employee.id, list === undefined ? "确认出库" : "修改数量并确认出库", request.comment);
    return order;
  }

  cancel(session: Session, id: string, request: Json): StockOutOrder {
    return this.refuse(session, this.waiting(session, id, waitConfirm, request), "取消出库", request);
  }

  review(session: Session, id: string, request: Json): StockOutOrder {
    const order = this.waiting(session, id, waitAgree, request);
    // Anything but a literal `true`, even a missing value, counts as a refusal and needs a reason.
    if (request.pass === true) {
      this.book(session.clinic, order);
      this.log(order, session.employee.id, "审核通过", request.comment);
    } else this.refuse(session, order, "审核不通过", request);
    return order;
  }

  /** Revokes an order. Only the side that is waiting for the other's answer can do so. */
  revoke({ clinic, employee }: Session, id: string): StockOutOrder {
    const order = this.find(clinic, id);
    // Neither waiting status has moved any stock, so revoking has nothing to put back.
    if (order.status !== waitAgree) this.requireStatus(order, waitConfirm);
    if (this.isWaitingFor(clinic, order)) throw new ServiceError(403, "只有申请方可以撤回该单据");
    order.status = revoke;
    this.log(order, employee.id, "撤回");
    return order;
  }

  private add({ clinic, employee }: Session, request: Json, content: Content): StockOutOrder {
    const now = this.world.now();
    const order: StockOutOrder = {
      id: newId(),
      orderNo: this.nextNo(),
      chainId: clinic.chainId,
      status: content.clinicId === clinic.clinicId ? waitAgree : waitConfirm,
      remark: String(request.comment?.[0]?.content ?? ""),
      createdUserId: employee.id,
      created: now,
      lastModified: now,
      logs: [],
      ...content,
    };
    const isReviewed =
      clinic.nodeType === ClinicNodeType.chainSub && this.world.store(ChainReviews).stockOutChainReview === 1;
    // Runs before the order is pushed, so an order that can't be booked is not kept and its number
    // is used again.
    if (order.status === waitAgree && !isReviewed) this.book(clinic, order);
    this.log(order, employee.id, "创建单据");
    this.orders.push(order);
    return order;
  }

  /**
   * Takes the goods first and changes the order afterwards, so an error leaves lines and status as
   * they were. Returns go through `giveBack` with the lines of the delivery, everything else
   * through an ordinary `take`.
   */
  private book(clinic: Clinic, order: StockOutOrder, lines = order.lines): void {
    const room = { clinicId: order.clinicId, pharmacyNo: order.pharmacyNo };
    const received = order.inOrderId && this.world.store(StockInOrders).find(clinic, order.inOrderId).lines;
    const cuts = received
      ? this.world.store(StockInLines).giveBack(room, received, lines)
      : this.lines.take(room, lines);
    // Pairs by index, so the cuts must come in the order of `lines`. `StockOutLines.take` ensures
    // this although it handles lines with a named batch first.
    order.lines = lines.map((line, index) => ({ ...line, cuts: cuts[index] }));
    order.status = pass;
  }

  private refuse({ employee }: Session, order: StockOutOrder, action: string, { comment }: Json): StockOutOrder {
    // The reason is read before anything is logged or changed, so if `requiredText` throws, the
    // order is still waiting.
    this.log(order, employee.id, action, requiredText(comment, "请输入原因"));
    order.status = refused;
    return order;
  }

  /**
   * The employee must belong to the clinic that gives the goods and to the chosen department. An
   * unknown employee is refused with the same message.
   */
  private receiver({ clinicId }: Clinic, { toOrganId, toUserId }: Json) {
    const member = this.world.store(People).member(toUserId, clinicId);
    if (!member?.departments.some(({ id }) => id === toOrganId)) throw new ServiceError(400, "请选择领用人");
    return { toOrganId, toUserId };
  }

  /**
   * Derived from the number of orders, so each order has to be pushed before the next number is
   * requested, or two would share one.
   */
  private nextNo(): string {
    return `CK${String(this.orders.length + 1).padStart(6, "0")}`;
  }
}
