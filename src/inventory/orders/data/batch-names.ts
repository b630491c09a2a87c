import { InventoryAgent } from "@/inventory/data/inventory-agent";
import { isSameBatch } from "./same-batch";

/** A batch in an order. Its number and its expiry date, by which people know it, are added here. */
export interface OrderedBatch {
  goodsId: string | undefined;
  /** the id of the batch or of its entry in the stock */
  id: string | undefined;
  entry: { batchNo?: string | undefined; expiryDate?: Date | undefined };
}

/** the number of parallel requests */
const width = 8;

/** Names the batches of an order, which tells only their ids. Those of goods that can't be loaded stay without names. */
export async function nameBatches(
  batches: readonly OrderedBatch[],
  clinicId: string | undefined,
  pharmacyNo: number | undefined,
): Promise<void> {
  const unnamed = batches.filter(({ id, entry }) => id && !entry.batchNo);
  const goodsIds = [...new Set(unnamed.flatMap(({ goodsId }) => goodsId ?? []))];
  const nameThoseOf = async (goodsId: string) => {
    const stocks = await InventoryAgent.getGoodsInfoBatches(goodsId, true, clinicId, pharmacyNo).catchIgnore();
    for (const { id, entry, ...batch } of unnamed) {
      if (batch.goodsId !== goodsId) continue;
      const stock = stocks?.find(({ batchId, stockId }) => isSameBatch(stockId, id) || isSameBatch(batchId, id));
      if (stock) Object.assign(entry, { batchNo: stock.batchNo, expiryDate: stock.expiryDate });
    }
  };
  for (let next = 0; next < goodsIds.length; next += width)
    await Promise.all(goodsIds.slice(next, next + width).map(nameThoseOf));
}
