/*
 * Keeps the orders for goods that come from suppliers or go back to them, and moves the stock when
 * an order passes. submit builds an order and either books it at once or leaves it waiting, for
 * the head office to agree or for the receiving clinic to confirm. decide ends the waiting with a
 * booking or a refusal, revoke withdraws the order, and change can replace the lines as long as it
 * waits. Booking a delivery writes the new batch into each line, and later returns and changes of
 * the supplier find the goods by it.
 */
import { SupplierItemStatus } from "@/data/goods/stock-codes";
import {
  InventoryInAndOutType,
  InventoryInDetailStatus,
} from "../../../src/inventory/inventory-in/data/stock-in-codes";
import { ClinicNodeType } from "../../../src/user-center/clinic-codes";
import { found, type Json, ServiceError } from "../../http";
import { newId } from "../../ids";
import { Properties } from "../clinic/properties";
import { type Supplier, Suppliers } from "../goods/suppliers";
import type { Clinic } from "../people/people";
import type { Session } from "../people/sessions";
import type { World } from "../world";
import { ChainReviews } from "./chain-reviews";
import { exampleStockInDraft, exampleStockInOrders } from "./example-stock-in";
import { type BookedOrder, changedMeanwhile, isHeadOffice, OrderBook } from "./order-book";
import { OrderDrafts } from "./order-drafts";
import { Pharmacies } from "./pharmacies";
import { quantityIn } from "./quantity";
import { Stock, type StoreRoom } from "./stock";
import { isByPiece, packagePriceOf, type StockInLine, StockInLines } from "./stock-in-lines";

const { waitAgree, waitConfirm, pass, refused, revoke } = InventoryInDetailStatus;
const { purchaseWarehousing, returnGoodsForDelivery } = InventoryInAndOutType;

export interface StockInOrder extends StoreRoom, BookedOrder<InventoryInDetailStatus> {
  type: InventoryInAndOutType;
  supplierId: string;
  outOrderNo: string;
  comment: string;
  inspectBy?: string | undefined;
  extendData?: unknown;
  /** for returns: the order with which the goods were delivered */
  returnInOrderId?: string | undefined;
  lines: StockInLine[];
}

export class StockInDrafts extends OrderDrafts {
  constructor(world: World) {
    super(world);
    const { author, request } = exampleStockInDraft(world);
    this.add(author, request);
  }
}

/** Deliveries from suppliers and returns to them. */
export class StockInOrders extends OrderBook<StockInOrder> {
  private readonly lines: StockInLines;
  private readonly stock: Stock;

  constructor(world: World) {
    super(world, "入库单");
    this.lines = world.store(StockInLines);
    this.stock = world.store(Stock);
    this.orders.push(
      ...exampleStockInOrders(world).map((order, index) => ({ ...order, orderNo: orderNo(order, index) })),
    );
    // The callback reads the orders when it is called, so later ones are included. A line gives
    // two quantities, its own and the part that was returned, since both are in pieces.
    this.stock.repackAlso((id) =>
      this.orders
        .flatMap(({ lines }) => lines.filter((line) => line.goodsId === id))
        .flatMap((line) => [line, quantityIn(line, "returned", isByPiece(this.lines.goodsOf(line), line))]),
    );
  }

  /** Whether it is a booked delivery, so that its goods can be returned. */
  isDelivery({ status, type }: StockInOrder): boolean {
    return status === pass && type !== returnGoodsForDelivery;
  }

  returnSource(clinic: Clinic, id: unknown): StockInOrder {
    const source = this.find(clinic, id);
    if (!this.isDelivery(source)) throw new ServiceError(400, "该入库单不能退货");
    return source;
  }

  /**
   * Tells whose turn it is: an order to agree to waits for the head office, one to confirm waits
   * for the clinic that gets or gives back the goods.
   */
  override isWaitingFor(clinic: Clinic, { status, clinicId }: StockInOrder): boolean {
    if (status === waitAgree) return isHeadOffice(clinic);
    return status === waitConfirm && clinicId === clinic.clinicId;
  }

  submit({ clinic, employee }: Session, receiver: Clinic, request: Json): StockInOrder {
    if (receiver.clinicId !== clinic.clinicId && !isHeadOffice(clinic))
      throw new ServiceError(403, "不能为其他诊所入库");
    this.requireMayDeal(clinic);
    const isReturn = Number(request.type) === returnGoodsForDelivery;
    // For a return, the clinic, store room and supplier are taken from the delivery, and what the
    // request says about them isn't used.
    const source = isReturn ? this.returnSource(clinic, request.returnInOrderId) : undefined;
    // Empty for a delivery, where there is no source and the next test is skipped.
    const batches = new Set(source?.lines.map(({ batchId }) => String(batchId)));
    if (source && request.list?.some((line: Json) => !batches.has(line.batchId)))
      throw new ServiceError(400, "退货批次不在入库单中");
    const now = this.world.now();
    // Anything that is refused while this is put together throws before the order is booked or
    // stored.
    const order: StockInOrder = {
      id: newId(),
      orderNo: "",
      chainId: clinic.chainId,
      clinicId: source?.clinicId ?? receiver.clinicId,
      pharmacyNo: source?.pharmacyNo ?? this.pharmacyNo(receiver, request.pharmacyNo),
      type: isReturn ? returnGoodsForDelivery : purchaseWarehousing,
      status: this.firstStatus(clinic, source?.clinicId ?? receiver.clinicId, isReturn),
      supplierId: source?.supplierId ?? this.supplier(clinic, request.supplierId).id,
      outOrderNo: String(request.outOrderNo ?? ""),
      comment: String(request.comment ?? ""),
      inspectBy: request.inspectBy,
      extendData: request.extendData,
      returnInOrderId: source?.id,
      createdUserId: employee.id,
      created: now,
      lastModified: now,
      lines: source
        ? this.lines.readReturn(source.lines, request.list)
        : this.lines.read(clinic.chainId, request.list, !!request.forceSubmit),
      logs: [],
    };
    // Deliveries and returns share one count: after 12 orders the next is RK000013 or TH000013,
    // depending on its type.
    order.orderNo = orderNo(order, this.orders.length);
    // An order that can't be booked throws here and so isn't added to the list.
    if (order.status === pass) this.book(order);
    this.log(order, employee.id, "创建单据", request.comment);
    this.orders.push(order);
    return order;
  }

  /** Accepts or refuses an order that is waiting for this clinic. */
  decide({ clinic, employee }: Session, id: string, waiting: InventoryInDetailStatus, verdict: Json): StockInOrder {
    const order = this.find(clinic, id);
    // `waiting` is the step that the caller means to decide. If the order has left it, for example
    // through a revocation, the verdict isn't applied.
    this.requireStatus(order, waiting);
    if (!this.isWaitingFor(clinic, order)) throw new ServiceError(403, "您没有处理该单据的权限");
    const isPassed = Number(verdict.pass) === 1;
    if (!isPassed && !String(verdict.comment ?? "").trim()) throw new ServiceError(400, "请输入原因");
    // The clinic that confirms a delivery may choose another store room. A return stays with the
    // room that the goods were delivered to.
    const mayMove = waiting === waitConfirm && order.type !== returnGoodsForDelivery;
    const pharmacyNo = mayMove ? this.pharmacyNo(clinic, verdict.pharmacyNo ?? order.pharmacyNo) : order.pharmacyNo;
    if (isPassed) {
      // Books a copy with the chosen room, so that the order keeps its old room and status if the
      // booking throws. The copy shares the line objects, which is how the batch ids reach the
      // order itself.
      this.book({ ...order, pharmacyNo });
      order.pharmacyNo = pharmacyNo;
    }
    // An agreed order passes directly, without a further confirmation.
    order.status = isPassed ? pass : refused;
    const step = waiting === waitAgree ? "审核" : "确认";
    this.log(order, employee.id, isPassed ? `${step}通过` : `${step}不通过`, verdict.comment);
    return order;
  }

  revoke({ clinic, employee }: Session, id: string): StockInOrder {
    const order = this.find(clinic, id);
    // Both waiting states may be revoked, and requireStatus deals with all others. No stock has to
    // be put back, because waiting orders aren't booked yet.
    if (order.status !== waitAgree) this.requireStatus(order, waitConfirm);
    if (order.status === waitConfirm && !isHeadOffice(clinic)) throw new ServiceError(403, "只有总部可以撤回该单据");
    order.status = revoke;
    this.log(order, employee.id, "撤回");
    return order;
  }

  /** Changes an order. After the booking, only the supplier and the delivery note can be changed. */
  change({ clinic, employee }: Session, id: string, request: Json): StockInOrder {
    const { supplierId = "", outOrderNo, list, lastModifiedDate } = request;
    const order = this.find(clinic, id);
    const isWaiting = order.status === waitAgree || order.status === waitConfirm;
    // The change is refused if the order was modified after the client read it. Without a date
    // this isn't compared, as for the call from changeLine.
    const isOutdated = lastModifiedDate && new Date(lastModifiedDate).getTime() !== order.lastModified.getTime();
    if (isOutdated || !(isWaiting || order.status === pass)) throw changedMeanwhile();
    if (!isWaiting && list) throw new ServiceError(400, "已入库的商品不能修改");
    if (!isWaiting && this.isReviewed(clinic)) throw new ServiceError(403, "已入库的单据只能由总部修改");
    if (list && order.type === returnGoodsForDelivery) throw new ServiceError(400, "退货单不能修改商品");

    // The new supplier is looked up and the new lines are read before the order is altered, so a
    // refusal leaves it as it was. An empty or equal id keeps the supplier.
    const supplier = supplierId && supplierId !== order.supplierId ? this.supplier(clinic, supplierId) : undefined;
    // Expired goods aren't refused here, because the reading is forced. Other faults still are.
    if (list) order.lines = this.lines.read(order.chainId, list, true);
    if (supplier) this.changeSupplier(order, supplier);
    // Undefined keeps the number, while null clears it.
    if (outOrderNo !== undefined) order.outOrderNo = String(outOrderNo ?? "");
    this.log(order, employee.id, "修改单据");
    return order;
  }

  changeLine(session: Session, id: string, lineId: string, change: Json): StockInOrder {
    const { lines } = this.find(session.clinic, id);
    found(
      lines.find((line) => line.id === lineId),
      "商品不在入库单中",
    );
    // Makes copies that look like lines from a client, with dates as strings, so that the stored
    // lines stay untouched until change has accepted the list.
    const sent: Json[] = JSON.parse(JSON.stringify(lines));
    // All lines are sent, because change replaces the whole list. The id comes last so that the
    // change can't overwrite it.
    return this.change(session, id, {
      list: sent.map((line) => (line.id === lineId ? { ...line, ...change, id: lineId } : line)),
    });
  }

  private changeSupplier(order: StockInOrder, { id }: Supplier): void {
    order.supplierId = id;
    // a return doesn't change which supplier its batches came from
    if (order.type === returnGoodsForDelivery) return;
    // Booked batches carry the supplier themselves and have to follow the order. Lines that aren't
    // booked have no batch yet, and book will use the order's new supplier.
    for (const { goodsId, batchId } of order.lines) {
      const batch = this.stock.everyBatchOf(goodsId).find((batch) => batch.batchId === batchId);
      if (batch) batch.supplierId = id;
    }
  }

  /**
   * Moves the goods but leaves the status to the caller. A second call for the same delivery would
   * receive its goods twice.
   */
  private book(order: StockInOrder): void {
    if (order.type === returnGoodsForDelivery) {
      // These are the stored lines of the delivery, so the returned pieces that giveBack adds are
      // kept there.
      const received = this.orders.find(({ id }) => id === order.returnInOrderId)?.lines ?? [];
      this.lines.giveBack(order, received, order.lines);
      return;
    }
    const { clinicId, pharmacyNo, supplierId } = order;
    // Looks up the goods of all lines before the first one is received, so that deleted goods stop
    // the booking while the stock is still unchanged.
    const received = order.lines.map((line) => ({ line, goods: this.lines.goodsOf(line) }));
    for (const { line, goods } of received) {
      const { batchNo, productionDate, expiryDate, pieces, loose } = line;
      const price = { packageCostPrice: packagePriceOf(goods, line), isPricedByPiece: isByPiece(goods, line) };
      const delivery = { batchNo, productionDate, expiryDate, ...price, supplierId, pieces, loose };
      line.batchId = this.stock.receive({ clinicId, pharmacyNo }, goods, delivery).batchId;
    }
  }

  private firstStatus(clinic: Clinic, receiverId: string, isReturn: boolean): InventoryInDetailStatus {
    // Comes before the question of review: goods for another clinic wait for its confirmation.
    if (receiverId !== clinic.clinicId) return waitConfirm;
    return this.isReviewed(clinic, isReturn) ? waitAgree : pass;
  }

  /** Whether the head office has to approve the order. Returns follow the rule for orders that take goods out. */
  private isReviewed({ nodeType }: Clinic, isReturn = false): boolean {
    const { stockInChainReview, stockOutChainReview } = this.world.store(ChainReviews);
    return nodeType === ClinicNodeType.chainSub && (isReturn ? stockOutChainReview : stockInChainReview) === 1;
  }

  /** Refuses if only the head office may deal with suppliers in this chain. */
  requireMayDeal({ nodeType, chainId }: Clinic): void {
    const isCentral = this.world
      .store(Properties)
      .read("chain", chainId, "chainBasic.disableSubClinicStockInReturnOut");
    if (isCentral && nodeType === ClinicNodeType.chainSub) throw new ServiceError(403, "采购入库和退货由总部统一办理");
  }

  private supplier({ chainId }: Clinic, id: unknown): Supplier {
    const supplier = this.world
      .store(Suppliers)
      .of(chainId)
      .find((supplier) => supplier.id === id);
    // An unknown supplier, one of another chain and one that isn't enabled all end here.
    if (supplier?.status !== SupplierItemStatus.enable) throw new ServiceError(400, "请选择供应商");
    return supplier;
  }

  private pharmacyNo({ clinicId }: Clinic, no: unknown): number {
    const rooms = this.world.store(Pharmacies).stockedBy(clinicId);
    // Without a number the first room is used. If no room fits, or the clinic has none, the next
    // line refuses.
    const room = no === undefined || no === null ? rooms[0] : rooms.find((room) => room.no === Number(no));
    return found(room, "库房不存在").no;
  }
}

const orderNo = ({ type }: { type: InventoryInAndOutType }, index: number) =>
  `${type === returnGoodsForDelivery ? "TH" : "RK"}${String(index + 1).padStart(6, "0")}`;
