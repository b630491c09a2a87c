import type { InventoryInSheetPageDetailsItem } from "@/inventory/inventory-in/data/stock-in-orders";
import type {
  InventoryOutBatch,
  InventoryOutSheetComment,
  InventoryOutSheetList,
} from "@/inventory/orders/data/take-out-order";
import type { InventoryOutType } from "./stock-out-codes";
import type { InventoryOutSheetDetails } from "./stock-out-orders";

/** What a new line takes, from the batch that it names. */
type PostGoodsStocksOutOrdersReqBatchs = Pick<
  InventoryOutBatch,
  "batchId" | "goodsId" | "packageCount" | "pieceCount" | "stockId"
>;

type LineRequest = Partial<Omit<InventoryOutSheetList, "batchs">> & { batchs: PostGoodsStocksOutOrdersReqBatchs[] };

interface NewOrderRequest {
  type?: InventoryOutType;
  comment?: InventoryOutSheetComment[];
  fromOrganId?: string;
  pharmacyNo?: number;
  /** 1: in spite of what the service objected */
  forceSubmit?: number;
}

/** A new order, and a draft for the service. */
export interface PostGoodsStocksOutOrdersReq extends NewOrderRequest {
  toOrganId?: string;
  toUserId?: string;
  list: LineRequest[];
  /** the service's draft, which goes when the order is made */
  outOrderDraftId?: string;
}

export function orderRequest(order: InventoryOutSheetDetails): PostGoodsStocksOutOrdersReq {
  const { type, comment, fromOrgan, pharmacy, toOrgan, toUser, list = [] } = order;
  return {
    type,
    comment,
    fromOrganId: fromOrgan?.id,
    pharmacyNo: pharmacy?.no,
    toOrganId: toOrgan?.id,
    toUserId: toUser?.id,
    list: list.map((line) => {
      const { batchId, goodsId, packageCount, pieceCount, stockId } = line;
      return { ...line, batchs: [{ batchId, goodsId, packageCount, pieceCount, stockId }] };
    }),
  };
}

export const draftRequest = (order: InventoryOutSheetDetails) => ({
  ...orderRequest(order),
  inOrderId: order.inOrderId,
});

/** A line whose count is changed as the order is confirmed. */
export function changedLineRequest(line: InventoryOutSheetList) {
  const { batchId, batchNo, goods, goodsId, id, orderId, packageCostPrice, packageCount, packagePrice } = line;
  const { pieceCount, pieceNum, piecePrice, stockId, stockInId, totalCost, totalCostE } = line;
  return {
    batchId,
    currentStockCount: { packageCount, pieceCount },
    goods,
    goodsId,
    id,
    orderId,
    packageCostPrice,
    packageCount,
    packagePrice,
    pieceCount,
    pieceNum,
    piecePrice,
    stock: { batchId, batchNo, expiryDate: line.stock?.expiryDate, packageCostPrice },
    stockId,
    stockInId,
    totalCost,
    totalCostE,
  };
}

export type PutGoodsStocksOutOrdersReqItem = ReturnType<typeof changedLineRequest>;

/** Goods of a stock-in order go back to the supplier. */
export interface PostFinishRevertReq extends NewOrderRequest {
  inOrderId?: string;
  list: ReturnType<typeof inSheetListTransRevertReqList>;
}

/** A return that was begun as a draft. */
export function returnRequest(order: InventoryOutSheetDetails): PostFinishRevertReq {
  const { type, comment, fromOrgan, pharmacy, inOrderId, list = [] } = order;
  const lines = list.map(({ goodsId, packageCount, pieceCount, stockId, stockInId }) => ({
    goodsId,
    packageCount,
    pieceCount,
    stockId,
    stockInId,
  }));
  return { type, comment, fromOrganId: fromOrgan?.id, pharmacyNo: pharmacy?.no, inOrderId, list: lines };
}

export const inSheetListTransRevertReqList = (list: readonly InventoryInSheetPageDetailsItem[]) =>
  list.map((line) => ({
    goodsId: line.goods?.id,
    packageCount: line.returnPackageCount,
    pieceCount: line.returnPieceCount,
    stockId: line.stock?.id,
    stockInId: line.id,
  }));
