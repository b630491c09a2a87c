import { InventoryAgent } from "@/inventory/data/inventory-agent";
import { allPharmacies } from "@/inventory/data/inventory-codes";
import { InventoryTransUtils } from "../data/inventory-trans-utils";
import {
  InventoryTransBatch,
  type InventoryTransMedicineDetail,
  type InventoryTransOrderDetail,
} from "../data/transfer-orders";

/**
 * Replaces the line with the same goods, or adds a new one. A line without batches is removed, unless the other side
 * has requested the goods: then it stays, to show that nothing is sent.
 */
export function putLine(order: InventoryTransOrderDetail, edited: InventoryTransMedicineDetail): void {
  const line = InventoryTransUtils.calculationMedicineDetail(edited);
  if (!order.id) {
    Object.assign(line, { applicationPackageCount: line.packageCount, applicationPieceCount: line.pieceCount });
    for (const batch of line.batchs ?? []) batch.__outPackageCostPrice = batch.outPackageCostPrice;
  }
  const list = [...(order.list ?? [])];
  const index = list.findIndex(({ goodsId }) => goodsId === line.goodsId);
  const { fromOrganStock, toOrganStock } = list[index] ?? line;
  // it may have arrived while the line was edited
  Object.assign(line, { fromOrganStock, toOrganStock });
  list[index < 0 ? list.length : index] = line;
  order.list = order.id ? list : list.filter(({ batchs }) => batchs?.length);
  order.countSummary();
}

/**
 * Removes the chosen batches after the store room has changed. Only the quantities are kept, with the id by which the
 * service knows them in an order that is already there.
 */
export function forgetBatches(order: InventoryTransOrderDetail): void {
  for (const line of order.list ?? []) {
    const { packageCount, pieceCount, batchs: [first] = [] } = line;
    const estimate = { id: first?.id, packageCount, pieceCount, outPackageCostPrice: first?.outPackageCostPrice };
    if (first) line.batchs = [Object.assign(new InventoryTransBatch(), estimate)];
  }
}

export function isShort({
  goods,
  packageCount,
  pieceCount,
  fromOrganStock: stock,
}: InventoryTransMedicineDetail): boolean {
  const { getCount } = InventoryTransUtils;
  return !!stock && getCount(goods, packageCount, pieceCount) > getCount(goods, stock.packageCount, stock.pieceCount);
}

export const shortageTexts = ({ list = [] }: InventoryTransOrderDetail): string[] =>
  list
    .filter(isShort)
    .map(
      (line) =>
        `${line.goods?.displayName}调拨${line.displayCountDisplay}，调出方库存${line.__fromOrganGoodsInfo?.displayStockInfo()}`,
    );

/** Adds the stock of both sides to the lines. If it can't be loaded for a side, the known stock stays. */
export async function loadStocks(
  order: InventoryTransOrderDetail,
  lines: readonly InventoryTransMedicineDetail[],
): Promise<void> {
  const goodsIds = [...new Set(lines.flatMap(({ goodsId }) => goodsId ?? []))];
  const sidesNow = () =>
    [
      { member: "fromOrganStock", clinicId: order.fromOrgan?.id, pharmacy: order.outPharmacy },
      { member: "toOrganStock", clinicId: order.toOrgan?.id, pharmacy: order.inPharmacy },
    ] as const;
  const loads = sidesNow().map(async ({ member, clinicId, pharmacy }, index) => {
    if (!clinicId || goodsIds.length === 0) return;
    const found = await InventoryAgent.getStockInPharmacyGoodsInfoList({
      goodsIds,
      clinicId,
      pharmacyNo: pharmacy?.no ?? allPharmacies,
      ...(pharmacy?.type !== undefined && { pharmacyType: pharmacy.type }),
    }).catchIgnore();
    // the user may have chosen another side meanwhile
    const now = sidesNow()[index]!;
    if (now.clinicId !== clinicId || now.pharmacy?.no !== pharmacy?.no) return;
    // lines may have been edited meanwhile
    for (const line of new Set([...lines, ...(order.list ?? [])])) {
      const goods = found?.find(({ id }) => id === line.goodsId);
      if (goods)
        line[member] = {
          packageCount: Math.max(0, goods.outPackageCount),
          pieceCount: Math.max(0, goods.outPieceCount),
        };
    }
  });
  await Promise.all(loads);
}
