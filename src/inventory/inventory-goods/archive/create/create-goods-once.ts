import type { SureRequest } from "@/base-ui/toast/sure-request";
import { GoodsAgent } from "@/data/goods/goods-agent";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { evenWithoutStock } from "@/data/goods/goods-search-agent";
import { CreateGoodsScene } from "@/data/goods/stock-codes";

/** Members by which a goods is found again after a lost reply. Others may have been completed by the service. */
const traits = [
  ...["typeId", "medicineCadn", "name", "manufacturerFull", "barCode", "shortId", "materialSpec", "extendSpec"],
  ...["medicineDosageNum", "medicineDosageUnit", "pieceNum", "pieceUnit", "packageUnit", "packagePrice", "piecePrice"],
] as (keyof GoodsInfo)[];

const isMadeFrom = (goods: GoodsInfo, draft: GoodsInfo): boolean =>
  traits.every((trait) => !draft[trait] || String(goods[trait]) === String(draft[trait]));

/** Creates a goods. If the reply is lost, it isn't created twice. */
export function createGoodsOnce(request: SureRequest, draft: GoodsInfo): Promise<GoodsInfo | undefined> {
  const { barCode, medicineCadn, name } = draft;
  return request.once(
    "正在保存",
    () => GoodsAgent.createGoods(draft, CreateGoodsScene.MANUAL),
    async () => {
      const query = { key: barCode || medicineCadn || name || "", ...evenWithoutStock };
      return (await GoodsAgent.searchWithInStockByQRCode(query)).find((goods) => isMadeFrom(goods, draft));
    },
  );
}
