import type { GoodsBatchInfo } from "@/data/goods/goods-batch-info";
import type { GoodsInfo } from "@/data/goods/goods-info";
import type { GoodsInventoryQuery } from "@/data/goods/goods-inventory-info";
import { InventoryAgent } from "@/inventory/data/inventory-agent";
import { userCenter } from "@/user-center/user-center";
import { type CheckScope, isInScope } from "../data/check-codes";
import type { CheckTaskGoodItem } from "../data/check-task-good-item";
import { booksOf, hasBookStock, wholeLine } from "./batch-lines";

/** the number of parallel requests */
const width = 8;
const pageSize = 100;

/** The batches of a goods in a store room, also those that are used up: something of them may still be found. */
export async function batchesOf(
  goods: GoodsInfo | undefined,
  pharmacyNo: number | undefined,
): Promise<GoodsBatchInfo[]> {
  const batches = (await InventoryAgent.getGoodsInfoBatches(goods?.id ?? "", true, undefined, pharmacyNo)) ?? [];
  // a head office gets the batches of its whole chain, so the others are removed
  const here = userCenter.clinic?.clinicId;
  return batches.filter(({ clinicId }) => !clinicId || clinicId === here);
}

/**
 * The current stock on record of all goods in some lines, with all batches. Goods that can't be loaded are left out.
 */
export async function currentBooks(
  lines: readonly CheckTaskGoodItem[],
  pharmacyNo: number | undefined,
): Promise<CheckTaskGoodItem[]> {
  const all = [...new Map(lines.map(({ goods }) => [goods?.id, goods])).values()].filter((goods) => !!goods?.id);
  const countedWhole = new Set(lines.filter(({ batchId }) => !batchId).map(({ goods }) => goods?.id));
  const whole = all.filter((goods) => countedWhole.has(goods?.id));
  const inBatches = all.filter((goods) => !countedWhole.has(goods?.id));
  const books: CheckTaskGoodItem[] = [];
  for (let next = 0; next < whole.length; next += pageSize)
    books.push(...(await readWhole(whole.slice(next, next + pageSize), pharmacyNo)));
  for (let next = 0; next < inBatches.length; next += width) {
    const some = inBatches.slice(next, next + width);
    const found = await Promise.all(some.map((goods) => read(goods!, lines, pharmacyNo)));
    books.push(...found.flatMap((ofGoods) => ofGoods ?? []));
    // the service can't be reached, so the others aren't waited for
    if (found.every((ofGoods) => !ofGoods)) break;
  }
  return books;
}

/** Loads the total stock of several goods with one request. Batches can only be loaded for one goods at a time. */
async function readWhole(all: readonly (GoodsInfo | undefined)[], pharmacyNo: number | undefined) {
  const goodsIds = all.map((goods) => goods!.id!);
  const clinicId = userCenter.clinic?.clinicId;
  const found = await InventoryAgent.getStockInPharmacyGoodsInfoList({
    goodsIds,
    ...(clinicId && { clinicId }),
    ...(pharmacyNo !== undefined && { pharmacyNo }),
  }).catchIgnore();
  return (found ?? []).map((goods) => wholeLine(goods, [goods]));
}

const read = (goods: GoodsInfo, lines: readonly CheckTaskGoodItem[], pharmacyNo: number | undefined) =>
  batchesOf(goods, pharmacyNo)
    .then((batches) => (batches.length > 0 ? booksOf(goods, batches, lines) : []))
    .catchIgnore();

/** The stock in a scope without the goods in `lines`, one line for each goods. */
export async function stockBeside(
  lines: readonly CheckTaskGoodItem[],
  scope: CheckScope,
  pharmacyNo: number | undefined,
): Promise<CheckTaskGoodItem[]> {
  const listed = new Set(lines.map(({ goods }) => goods?.id));
  const found = new Map<string | undefined, GoodsInfo>();
  for (const types of searchesOf(scope))
    for (const goods of await inStock(types, pharmacyNo)) found.set(goods.id, goods);
  return [...found.values()]
    .filter((goods) => !listed.has(goods.id) && isInScope(goods, scope))
    .map((goods) => wholeLine(goods, [goods]))
    .filter(hasBookStock);
}

/**
 * Splits a scope into searches. A scope contains goods with one of its types or custom types, but a search only finds
 * those that match both.
 */
function searchesOf({ typeId = [], customTypeId = [] }: CheckScope): GoodsInventoryQuery[] {
  const searches = [
    ...(typeId.length > 0 ? [{ typeId: typeId.map(Number) }] : []),
    ...(customTypeId.length > 0 ? [{ customTypeId }] : []),
  ];
  return searches.length > 0 ? searches : [{}];
}

async function inStock(types: GoodsInventoryQuery, pharmacyNo: number | undefined): Promise<GoodsInfo[]> {
  const all: GoodsInfo[] = [];
  const query: GoodsInventoryQuery = { ...types, onlyStock: 1, noNeedCalSummeryInfo: 1, limit: pageSize };
  if (userCenter.clinic) query.clinicId = userCenter.clinic.clinicId;
  if (pharmacyNo !== undefined) query.pharmacyNo = pharmacyNo;
  for (;;) {
    const { rows = [], total } = await InventoryAgent.getGoodsInventoryInfo({ ...query, offset: all.length });
    all.push(...rows);
    if (rows.length === 0 || (total === undefined ? rows.length < pageSize : all.length >= total)) return all;
  }
}
