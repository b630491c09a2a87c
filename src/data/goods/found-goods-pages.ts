import { GoodsAgent } from "./goods-agent";
import type { GoodsInfo } from "./goods-info";
import type { StockGoodsSearch } from "./goods-search-agent";

/** One page of search results. */
export interface GoodsPage {
  list?: GoodsInfo[];
  offset?: number;
  /** the number of results on all pages */
  total?: number;
}

/**
 * Splits search results into pages, because the service answers all of them at once. Asking for the first page searches
 * again.
 */
export class FoundGoodsPages {
  private found: Promise<GoodsInfo[]> | undefined;

  async page(search: StockGoodsSearch, offset: number, limit: number): Promise<GoodsPage> {
    if (offset === 0 || !this.found) this.found = GoodsAgent.searchStockGoods(search);
    const goods = await this.found;
    return { list: goods.slice(offset, offset + limit), offset, total: goods.length };
  }
}
