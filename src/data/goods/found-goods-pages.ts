import { GoodsAgent } from "./goods-agent";
import type { GoodsInfo } from "./goods-info";
import type { StockGoodsSearch } from "./goods-search-agent";

/** One page of a search. */
export interface GoodsPage {
  list?: GoodsInfo[];
  offset?: number;
  /** of all pages */
  total?: number;
}

/** The service answers at once whatever it finds; a page shows it bit by bit. The first page asks anew. */
export class FoundGoodsPages {
  private found: Promise<GoodsInfo[]> | undefined;

  async page(search: StockGoodsSearch, offset: number, limit: number): Promise<GoodsPage> {
    if (offset === 0 || !this.found) this.found = GoodsAgent.searchStockGoods(search);
    const goods = await this.found;
    return { list: goods.slice(offset, offset + limit), offset, total: goods.length };
  }
}
