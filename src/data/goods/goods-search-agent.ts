import { session } from "@/base-business/session";
import { JsonMapper, JsonProperty } from "@/common-base-module/json-mapper";
import { GetGoodsInventoryBatchInfoRsp } from "@/data/goods/goods-batch-info";
import { StockCheckTaskInfo } from "@/data/goods/stock-check-task";
import { KIVApiNetwork } from "@/net/kiv-api-network";
import { userCenter } from "@/user-center/user-center";
import type { GoodsBatchesPretendCutItem, GoodsStocksBatchesReq } from "./batch-deduction";
import { GoodsInfo } from "./goods-info";
import { type GoodsSubType, type GoodsType, type GoodsTypeId, PharmacyType } from "./goods-types";

/** The goods of one prescription and the pharmacy that dispenses it. */
export interface QueryGoodsListItem {
  pharmacyType?: PharmacyType;
  pharmacyNo?: number;
  /** 1: also answers the batches to take from, preferring one that covers the whole quantity */
  stockCheckSuggestBatches?: number;
  /** where the prescription is written; matters for clinics with several store rooms */
  sceneType?: number;
  processType?: number;
  processSubType?: number;
  goodsIds?: string[];
}

export interface SearchGoodsByIdsReq {
  goodsIds?: string[];
  /** the pharmacy whose stock is reported. Absent: the usual one of each goods; -1: the total of all */
  pharmacyNo?: number;
  /** absent: the current clinic */
  clinicId?: string;
  pharmacyType?: PharmacyType;
  sceneType?: number;
  /** 1: also answers the insurance's data */
  withShebaoCode?: number;
  queryGoodsList?: QueryGoodsListItem[];
  itemGoodsFirst?: boolean;
}

export interface GoodsTypeFilter {
  type: GoodsType;
  subType?: GoodsSubType[];
  cMSpec?: string;
}

export interface StockGoodsSearch {
  keyword?: string;
  diagnosis?: string;
  /** a `cMSpec` */
  spec?: string;
  clinicId?: string;
  /** goods of any of these types */
  jsonType?: GoodsTypeFilter[];
  pharmacyNo?: number;
}

/** Absent members are left out of the query; empty texts are sent. */
export interface GoodsSearchOptions {
  /** a keyword or a scanned code */
  key?: string;
  withStock?: string;
  /** "1": only goods in stock */
  onlyStock?: string;
  clinicId?: string;
  types?: GoodsType | GoodsType[];
  subTypes?: GoodsSubType | GoodsSubType[];
  cMSpec?: string;
  /** 0: goods in use, 1: disabled ones; absent: both */
  disable?: number;
  inorderConfig?: number;
  pharmacyNo?: number;
  typeId?: GoodsTypeId | GoodsTypeId[];
  customTypeId?: string | string[];
}

/** Options to also find goods that are out of stock. */
export const evenWithoutStock = { withStock: "", onlyStock: "" } satisfies GoodsSearchOptions;

/** The options of `GoodsSearchOptions` for a POST request, which names some members differently. */
export interface SmartGoodsSearch extends Omit<GoodsSearchOptions, "types" | "subTypes"> {
  type?: GoodsType | GoodsType[];
  subType?: GoodsSubType | GoodsSubType[];
}

export interface GoodsBatchQuery {
  goodsId?: string;
  /** empty: the whole chain */
  clinicId?: string;
  pharmacyNo?: number;
  /** 1: also lists used-up batches, after the others */
  all?: number;
  offset?: number;
  limit?: number;
}

export interface GoodsWithBatchQuery {
  goodsIds?: string[];
  /** absent: the current clinic */
  clinicId?: string;
  pharmacyNo?: number;
}

/** The found goods, which replies have under one of two names. */
class FoundGoods {
  @JsonProperty({ type: Array, clazz: GoodsInfo })
  list?: GoodsInfo[];
  @JsonProperty({ type: Array, clazz: GoodsInfo })
  rows?: GoodsInfo[];
}

class FoundTasks {
  @JsonProperty({ type: Array, clazz: StockCheckTaskInfo })
  taskInfos?: StockCheckTaskInfo[];
}

/** The searches for goods. Results keep the service's order. */
export class GoodsSearchAgent {
  static searchAllGoods(
    keyword: string,
    types: GoodsType | GoodsType[],
    subTypes?: GoodsSubType | GoodsSubType[],
  ): Promise<GoodsInfo[]> {
    const query = { key: keyword, type: types, subType: subTypes ?? "", clinicId: currentClinicId() };
    return search("goods/search/all", query);
  }

  static searchStockGoods(params: StockGoodsSearch): Promise<GoodsInfo[]> {
    const { keyword = "", diagnosis = "", spec = "", clinicId = currentClinicId(), jsonType, pharmacyNo } = params;
    return search("goods/search/stock-goods", {
      keyword,
      diagnosis,
      spec,
      clinicId,
      jsonType: jsonType && JSON.stringify(jsonType),
      pharmacyNo,
      pharmacyType: pharmacyNo === undefined ? undefined : pharmacyTypeOf(pharmacyNo),
    });
  }

  /** Also finds Chinese patent medicines. */
  static searchWesternMedicine(keyword = "", clinicId = ""): Promise<GoodsInfo[]> {
    return search("goods/search/medicines/western", { key: keyword, clinicId });
  }

  static searchChineseMedicine(keyword = "", clinicId = "", spec = "", pharmacyNo?: number): Promise<GoodsInfo[]> {
    const query = { key: keyword, spec, clinicId: clinicId || currentClinicId(), pharmacyNo };
    return search("goods/search/medicines/chinese", query);
  }

  static async smartSearchMedicine(params: SmartGoodsSearch): Promise<GoodsInfo[]> {
    const { list } = answered(await KIVApiNetwork.post("goods/search", { body: params, clazz: FoundGoods }));
    return list ?? [];
  }

  static async searchGoodsByIds(request: SearchGoodsByIdsReq): Promise<GoodsInfo[]> {
    const options = { body: request, clazz: FoundGoods };
    const { list } = answered(await KIVApiNetwork.post("goods/search/bygoodsIds", options));
    return list ?? [];
  }

  /** Searches by a keyword or a scanned code. A code gives a single result. */
  static searchWithInStockByQRCode(options: GoodsSearchOptions): Promise<GoodsInfo[]> {
    const { types, subTypes, clinicId = currentClinicId(), ...others } = options;
    return searchList("goods/search", { ...others, clinicId, type: types, subType: subTypes });
  }

  static searchPackage(keyword = ""): Promise<GoodsInfo[]> {
    return searchList("goods/query/composite", { keyword, clinicId: currentClinicId() });
  }

  /** Searches the herbs that an outside vendor dispenses for the clinic. */
  static async searchAirPharmacyMedicines(
    keyword: string,
    typeId?: GoodsTypeId,
    vendorId?: string,
    withDomainMedicine?: number,
    usageScopeId?: string,
    vendorUsageScopeId?: string,
  ): Promise<GoodsInfo[]> {
    const queryParameters = { keyword, typeId, vendorId, vendorUsageScopeId, usageScopeId, withDomainMedicine };
    const options = { queryParameters, clearUndefined: true, clazz: FoundGoods };
    return answered(await KIVApiNetwork.get("goods/search/medicine/bis", options)).rows ?? [];
  }

  /** Searches the stock checks that several employees share. */
  static async searchInventoryTask(
    taskName?: string,
    taskId?: string,
    create?: string,
    statusName?: string,
    withDomainMedicine?: number,
  ): Promise<StockCheckTaskInfo[]> {
    const queryParameters = { taskName, taskId, create, statusName, withDomainMedicine };
    const options = { queryParameters, clearUndefined: true, clazz: FoundTasks };
    return answered(await KIVApiNetwork.get("goods/stock/check/cowork/tasks", options)).taskInfos ?? [];
  }

  /**
   * Answers an item for each batch of the goods, with the members of both. If both have a member of the same name, the
   * batch's is used.
   */
  static async searchGoodInfoWithBatch(query: GoodsWithBatchQuery): Promise<{ items?: Record<string, any>[] }> {
    type Batches = { items?: { batch?: object }[] };
    const rsp = answered(await KIVApiNetwork.post<Batches>("goods/stocks/batches", { body: query }));
    return rsp.items ? { ...rsp, items: rsp.items.map((item) => ({ ...item, ...item.batch })) } : rsp;
  }

  static searchGoodInfoBatch(query: GoodsBatchQuery): Promise<GetGoodsInventoryBatchInfoRsp | undefined> {
    const queryParameters = { ...query, limit: query.limit ?? 10 };
    return KIVApiNetwork.get("goods/stocks/batches", {
      queryParameters,
      clearUndefined: true,
      clazz: GetGoodsInventoryBatchInfoRsp,
    });
  }

  /** Tells from which batches quantities would be taken, and what is missing. Doesn't reserve anything. */
  static async queryGoodsStocksBatchesInfo(request: GoodsStocksBatchesReq): Promise<GoodsBatchesPretendCutItem[]> {
    const rsp = await KIVApiNetwork.post<{ rows?: GoodsBatchesPretendCutItem[] } | undefined>(
      "goods/stocks/batches/pretend-cut",
      { body: request },
    );
    return rsp?.rows ?? [];
  }
}

const currentClinicId = () => session.clinic?.clinicId ?? "";

/** The type of a pharmacy; the clinic's own, and unknown numbers, count as normal. */
const pharmacyTypeOf = (pharmacyNo: number) =>
  userCenter.inventoryClinicConfig?.pharmacyList?.find(({ no }) => no === pharmacyNo)?.type ?? PharmacyType.normal;

/** Throws if there was no answer, which doesn't mean that nothing was found. */
function answered<T>(answer: T | undefined): T {
  if (answer === undefined) throw new Error("没有查到结果，请重试");
  return answer;
}

async function search(path: string, queryParameters: Record<string, unknown>): Promise<GoodsInfo[]> {
  const found = answered(await KIVApiNetwork.get(path, { queryParameters, clearUndefined: true, clazz: FoundGoods }));
  return found.list ?? found.rows ?? [];
}

async function searchList(path: string, queryParameters: Record<string, unknown>): Promise<GoodsInfo[]> {
  const options = { queryParameters, clearUndefined: true };
  const found = await KIVApiNetwork.get<{ list?: object[] | null } | undefined>(path, options);
  return (answered(found?.list) ?? []).map((goods) => JsonMapper.deserialize(GoodsInfo, goods));
}
