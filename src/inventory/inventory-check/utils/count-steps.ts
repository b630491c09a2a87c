import { errorSummary } from "@/base-business/error-text";
import { DialogIndex, showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import { BarcodeScanner } from "@/base-ui/host-views/barcode-scanner";
import { Toast } from "@/base-ui/toast/toast";
import { GoodsAgent } from "@/data/goods/goods-agent";
import type { GoodsInfo } from "@/data/goods/goods-info";
import type { GoodsSearchOptions } from "@/data/goods/goods-search-agent";
import { stockedTypes } from "@/data/goods/goods-types";
import type { PharmacyListItem } from "@/data/goods/pharmacy";
import { InventoryMedicineSearchPage } from "@/inventory/inventory-goods/list/inventory-medicine-search-page";
import { userCenter } from "@/user-center/user-center";
import { type CheckScope, isInScope } from "../data/check-codes";
import type { CheckTaskGoodItem } from "../data/check-task-good-item";

// Steps for counting that a single check and a part of a full check have in common.

export function warn(text: string): undefined {
  void Toast.show(text, { warning: true });
  return undefined;
}

/** For goods without a batch. They may well be in another store room. */
export function tellNeverStocked(room: PharmacyListItem | undefined): undefined {
  const isOneOfSeveral = userCenter.inventoryClinicConfig?.isOpenMultiplePharmacy && room?.name;
  return warn(isOneOfSeveral ? `${room.name}没有该商品的库存，无法盘点` : "当前商品未进行过入库，无法盘点");
}

/** Lets the user pick the next goods to count. If this isn't possible, he is told why. */
export async function pickGoods(
  qrScan: boolean,
  scope: CheckScope | undefined,
  pharmacyNo: number | undefined,
): Promise<GoodsInfo | undefined> {
  const searchParams = { types: stockedTypes, ...(pharmacyNo !== undefined && { pharmacyNo }) };
  const objection = (goods: GoodsInfo) => (isInScope(goods, scope) ? undefined : "该商品不在本次盘点范围内");
  const scan = async () => {
    const key = await BarcodeScanner.scan({ title: "扫描条形码/二维码" });
    if (!key) return undefined;
    const [goods] = await GoodsAgent.searchWithInStockByQRCode({ key, ...searchParams });
    return goods ?? warn("无相关药品信息");
  };
  const found = qrScan
    ? scan()
    : InventoryMedicineSearchPage.show({ searchParams: { ...searchParams, ...narrowedTo(scope) }, objection });
  const goods = await found.catch((error) => warn(errorSummary(error)));
  const refusal = goods && objection(goods);
  return refusal ? warn(refusal) : goods;
}

/**
 * The search options for a scope. With both types and custom types the search isn't limited, because it would only find
 * goods that match both.
 */
function narrowedTo({ typeId = [], customTypeId = [] }: CheckScope = {}): GoodsSearchOptions {
  if (customTypeId.length === 0) return typeId.length > 0 ? { typeId: typeId.map(Number) } : {};
  return typeId.length === 0 ? { customTypeId } : {};
}

export async function agreesToDelete({ goods, batchId }: CheckTaskGoodItem): Promise<boolean> {
  // batch numbers can be missing or occur twice, so the id is shown
  const line = `${goods?.displayName}${batchId ? ` 批次：${batchId}` : ""}`;
  return (await showQueryDialog("是否删除？", line)) === DialogIndex.positive;
}

const mostNames = 5;

/** The names of the goods in some lines, shortened for a dialog. */
export function goodsNames(lines: readonly CheckTaskGoodItem[]): string {
  const names = [...new Set(lines.map(({ goods }) => goods?.displayName))];
  return names.slice(0, mostNames).join("、") + (names.length > mostNames ? `等${names.length}种商品` : "");
}

/** If less was found than is reserved, asks the user whether to go on: orders and bills may then lack goods. */
export async function agreesToLackReserved(lines: readonly CheckTaskGoodItem[]): Promise<boolean> {
  const lacking = lines.filter((line) => line.lacksReserved);
  if (lacking.length === 0) return true;
  const text = `${goodsNames(lacking)}的实盘数量少于已锁定的数量。继续提交，待入库的调拨、待发的药品等单据可能因库存不足无法完成。`;
  return (await showQueryDialog("库存已被锁定", text, "继续提交", "返回核对")) === DialogIndex.positive;
}

/** If the stock has changed since the count, asks the user whether the counts are still right. */
export async function agreesToMovedBooks(lines: readonly CheckTaskGoodItem[]): Promise<boolean> {
  const moved = lines.filter((line) => line.isDraftStockChange);
  if (moved.length === 0) return true;
  const text = `${goodsNames(moved)}在盘点后有出入库。继续提交，库存将以已填的实盘数量为准。`;
  return (await showQueryDialog("账面库存已变化", text, "继续提交", "返回核对")) === DialogIndex.positive;
}
