import { add } from "@/data/goods/quantities";
import type { InventoryReceptionOrderType } from "./reception-codes";
import type {
  InventoryReceptionOrderDetail,
  InventoryReceptionOrderDetailBatch,
  InventoryReceptionOrderLine,
} from "./reception-orders";

export interface BatchRequest extends InventoryReceptionOrderDetailBatch {
  /** of a return: what it gives back */
  receptSourceId?: string | undefined;
}

export type LineRequest = Partial<Omit<InventoryReceptionOrderLine, "batchs">> & { batchs: BatchRequest[] };

/** A new order, or a draft. */
export interface PostInventoryReceptionDetail {
  type: InventoryReceptionOrderType | undefined;
  comment: string | undefined;
  lastModified?: Date | undefined;
  list: LineRequest[];
  inPharmacyNo?: number | undefined;
  outPharmacyNo?: number | undefined;
  receiveDepartmentId?: string | undefined;
  toUserId?: string | undefined;
  currentPharmacyNo?: number | undefined;
  /** of a return */
  receptSourceOrderId?: string | undefined;
  /** the service's draft that the order is made from */
  receptionOrderDraftId?: string | undefined;
  forceSubmit?: 1 | undefined;
}

/** One line for each goods, in the order of their first appearance, with the batches of all its lines. */
export function mergedLines(lines: readonly InventoryReceptionOrderLine[] = []): LineRequest[] {
  return [...new Set(lines.map(({ goodsId }) => goodsId))].map((goodsId) => {
    const own = lines.filter((line) => line.goodsId === goodsId);
    const sums = own.length > 1 && {
      packageCount: add(...own.map(({ packageCount }) => packageCount)),
      pieceCount: add(...own.map(({ pieceCount }) => pieceCount)),
    };
    return { ...own[0]!, ...sums, batchs: own.flatMap(batchesOf) };
  });
}

const batchesOf = ({ batchs, batchId, packageCount, pieceCount }: InventoryReceptionOrderLine): BatchRequest[] =>
  batchs?.length ? batchs : [{ batchId, packageCount, pieceCount }];

export const orderRequest = (order: InventoryReceptionOrderDetail): PostInventoryReceptionDetail => ({
  type: order.type,
  comment: order.comment?.[0]?.content,
  lastModified: order.lastModified,
  list: mergedLines(order.list),
  inPharmacyNo: order.inPharmacy?.no,
  outPharmacyNo: order.outPharmacy?.no,
  receiveDepartmentId: order.receiveDepartmentId,
  toUserId: order.toUserId,
  currentPharmacyNo: order.ownPharmacy?.no,
});
