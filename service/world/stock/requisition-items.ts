import { add, subtract } from "../../../src/data/goods/quantities";
import { InventoryApiErrorCode } from "../../../src/inventory/data/inventory-codes";
import { ServiceError } from "../../http";
import { nameOf } from "../goods/goods";
import type { World } from "../world";
import { plus, type Quantity } from "./quantity";
import { type Batch, type Cut, Stock, type StoreRoom } from "./stock";
import { batchRequests, type StockOutLine, StockOutLines } from "./stock-out-lines";

/** A quantity of one goods. */
export interface RequisitionItem extends StockOutLine {
  /** the batch in the issuing store room, once it is chosen */
  origin?: Batch | undefined;
  /** the batch in the receiving store room */
  arrived?: Batch | undefined;
  /** for returns: the item that is returned */
  source?: RequisitionItem | undefined;
  /** the returns of this item, including unfinished ones */
  returns?: RequisitionItem[];
}

export const leftToReturn = ({ pieces, returns = [] }: RequisitionItem) =>
  subtract(pieces, add(...returns.map((item) => item.pieces)));

export const piecesOfGoods = (items: readonly RequisitionItem[], goodsId: string) =>
  add(...items.filter((item) => item.goodsId === goodsId).map(({ pieces }) => pieces));

/** Reads the items of a requisition, reserves them and moves them. */
export class RequisitionItems {
  private readonly stock: Stock;
  private readonly lines: StockOutLines;

  constructor(world: World) {
    this.stock = world.store(Stock);
    this.lines = world.store(StockOutLines);
  }

  read(chainId: string, list: unknown): RequisitionItem[] {
    return this.lines.read(chainId, batchRequests(list));
  }

  /** Reads the items that the issuing side hands out: some of every requested goods, and not more than requested. */
  readIssue(chainId: string, asked: readonly RequisitionItem[], list: unknown): RequisitionItem[] {
    const items = this.read(chainId, list);
    for (const item of [...asked, ...items]) {
      const pieces = piecesOfGoods(items, item.goodsId);
      if (pieces === 0 || pieces > piecesOfGoods(asked, item.goodsId))
        throw new ServiceError(400, `${nameOf(this.lines.goodsOf(item))}的出库数量应大于0且不超过申请数量`);
    }
    return items;
  }

  readReturn(chainId: string, received: readonly RequisitionItem[], list: unknown): RequisitionItem[] {
    const requests = batchRequests(list);
    const items = this.lines.read(chainId, requests).map((line, index) => {
      const source = received.find(({ id }) => id === requests[index]!.receptSourceId);
      if (source?.goodsId !== line.goodsId) throw new ServiceError(400, "退回的商品不在该领用单中");
      return { ...line, source, origin: source.origin, batchId: source.arrived?.batchId };
    });
    for (const { source } of items) {
      if (add(...items.filter((item) => item.source === source).map(({ pieces }) => pieces)) <= leftToReturn(source))
        continue;
      const message = `${nameOf(this.lines.goodsOf(source))}超过可退数量`;
      throw new ServiceError(400, message, InventoryApiErrorCode.goodsStockRevertNotEnough);
    }
    return items;
  }

  /** Reserves the goods for an order. Returns the items with their batches, one item for each batch. */
  lock(orderId: string, room: StoreRoom, items: readonly RequisitionItem[]): RequisitionItem[] {
    this.lines.requireStock(room, items, true);
    const settled = items.some(({ source }) => source) ? [...items] : this.byBatch(room, items);
    this.stock.lock(orderId, room, this.lines.demands(settled));
    return settled;
  }

  /**
   * Moves the goods. Without `from` a department returns them; without `to` a department receives them, and only this
   * counts as consumption.
   */
  move(orderId: string, from: StoreRoom | undefined, to: StoreRoom | undefined, items: RequisitionItem[]): void {
    if (from) this.stock[to ? "withdraw" : "take"](from, this.lines.demands(items), orderId);
    for (const item of items) {
      const cut = { batch: item.origin!, pieces: item.pieces, loose: item.loose };
      if (!from) this.stock.putBack([cut]);
      else if (item.source) this.stock.restore(cut);
      else if (to) item.arrived = this.stock.shelve(to, cut);
    }
  }

  /** The batches that the items come from, or would come from now. */
  cutsOf(room: Partial<StoreRoom>, items: readonly RequisitionItem[]): Cut[][] {
    if (items.every(({ origin }) => origin))
      return items.map(({ origin, pieces, loose }) => [{ batch: origin!, pieces, loose }]);
    return this.lines.plan(room, items).map(({ cuts }) => cuts);
  }

  private byBatch(room: StoreRoom, items: readonly RequisitionItem[]): RequisitionItem[] {
    const cuts = this.cutsOf(room, items).flat();
    return [...new Set(cuts.map(({ batch }) => batch))].map((origin) => ({
      id: `item-${origin.batchId}`,
      goodsId: origin.goodsId,
      batchId: origin.batchId,
      origin,
      ...cuts.filter(({ batch }) => batch === origin).reduce<Quantity>(plus, { pieces: 0 }),
    }));
  }
}
