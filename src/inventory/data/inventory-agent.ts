import { Subject } from "rxjs";
import { clinicSharedPreferences } from "@/base-business/preferences";
import { JsonMapper, JsonProperty } from "@/common-base-module/json-mapper";
import { TimeUtils } from "@/common-base-module/time-utils";
import { GoodsAgent } from "@/data/goods/goods-agent";
import { GetGoodsInventoryBatchInfoRsp, type GoodsBatchInfo } from "@/data/goods/goods-batch-info";
import type { GoodsInfo } from "@/data/goods/goods-info";
import {
  GetGoodsInventoryInfoRsp,
  type GoodsInventoryInfo,
  type GoodsInventoryQuery,
} from "@/data/goods/goods-inventory-info";
import type { PharmacyType } from "@/data/goods/goods-types";
import { PharmacyListItem } from "@/data/goods/pharmacy";
import { InventoryGoodsAdjustInfo } from "@/data/goods/price-adjustment";
import { CheckTaskDetails, StockCheckTaskInfo } from "@/data/goods/stock-check-task";
import { PriceAdjustmentItemStatus } from "@/data/goods/stock-codes";
import { KIVApiNetwork } from "@/net/kiv-api-network";
import { userCenter } from "@/user-center/user-center";
import { InventoryCheckDetail } from "../inventory-check/data/check-detail";
import { CoCheckTaskData, type StockCheckTaskReq } from "../inventory-check/data/co-check-task-data";
import { GetGoodsStocksCheckOrdersRsp, type GoodsCheckOrdersQuery } from "./check-orders";
import { allPharmacies } from "./inventory-codes";
import { InventoryInPublisher } from "./inventory-events";

const INVENTORY_CURRENT_PHARMACY = "inventory_current_pharmacy";

type JobIds = Record<"taskId" | "parentTaskId", string | undefined>;

class StockCheckTasks {
  @JsonProperty({ type: Array, clazz: StockCheckTaskInfo })
  taskInfos?: StockCheckTaskInfo[];
}

/**
 * The requests about stock that all parts of the inventory use, and the events by which they notify each other of
 * changes.
 */
export class InventoryAgent {
  /** Emits when stock checks were submitted or deleted. */
  static readonly taskStatusPublisher = new Subject<void>();
  /** Emits when stock, prices or records of goods have changed. */
  static readonly medicineRefreshPublisher = new Subject<void>();
  /** Emits when somebody else has deleted or changed the part of a shared stock check that is being counted here. */
  static readonly subTaskErrorPublisher = new Subject<void>();
  /** Emits when an order was created or processed, so that the number of tasks must be loaded again. */
  static readonly refreshDashboardTodoCount = new Subject<void>();

  /**
   * Makes lists, pages and figures load again after goods or stock were changed. Also call it after a failure, because
   * only the answer may have been lost.
   */
  static tellGoodsChange(): void {
    InventoryAgent.medicineRefreshPublisher.next();
    InventoryAgent.refreshDashboardTodoCount.next();
  }

  /** The shared stock checks in which the employee takes part. */
  static async getStockCheckTasks(): Promise<StockCheckTaskInfo[] | undefined> {
    const rsp = await KIVApiNetwork.get<StockCheckTasks | undefined>("goods/stock/check/cowork/tasks", {
      clazz: StockCheckTasks,
    });
    return rsp?.taskInfos;
  }

  static getCheckTaskDetails(taskId: string, type?: number): Promise<CheckTaskDetails> {
    const options = { queryParameters: { type }, clearUndefined: true, clazz: CheckTaskDetails };
    return KIVApiNetwork.get(`goods/stock/check/cowork/task/${taskId}`, options);
  }

  /**
   * The lines of a part. For a complete stock check, the lines of all parts, followed by goods that nobody has counted.
   * Without `limit` all lines are answered.
   */
  static getStockCheckTaskJob(params: JobIds & { offset?: number; limit?: number }): Promise<CoCheckTaskData> {
    const options = { queryParameters: { ...params }, clearUndefined: true, clazz: CoCheckTaskData };
    return KIVApiNetwork.get(`goods/stock/check/cowork/job/${params.taskId}`, options);
  }

  /** Saves the progress of a part. With `submitFlag` 1 it completes the whole stock check. */
  static postStockCheckTaskJobSubmit(
    params: Partial<JobIds & StockCheckTaskReq> & { submitFlag?: 0 | 1 },
  ): Promise<CoCheckTaskData> {
    const options = { body: { sig: "", submitFlag: 0, ...params }, clazz: CoCheckTaskData };
    return KIVApiNetwork.post(`goods/stock/check/cowork/job/${params.parentTaskId}/submit`, options);
  }

  /** Marks a part as completely counted. */
  static postStockCheckTask(params: JobIds & StockCheckTaskReq): Promise<unknown> {
    return KIVApiNetwork.post(`goods/stock/check/cowork/job/${params.taskId}/accomplish`, { body: params });
  }

  static getGoodsStocksCheckOrdersDetail(params: { id: string; batchs?: 1 }): Promise<InventoryCheckDetail> {
    const { id, ...queryParameters } = params;
    return KIVApiNetwork.get(`goods/stocks/check/orders/${id}`, { queryParameters, clazz: InventoryCheckDetail });
  }

  /** One page of a clinic's stock checks. */
  static getGoodsStocksCheckOrders(query: GoodsCheckOrdersQuery): Promise<GetGoodsStocksCheckOrdersRsp> {
    const { begDate, endDate, ...others } = query;
    const queryParameters = {
      begDate: TimeUtils.formatDate(begDate),
      endDate: TimeUtils.formatDate(endDate),
      ...others,
    };
    return KIVApiNetwork.get("goods/stocks/check/orders", {
      queryParameters,
      clearUndefined: true,
      clazz: GetGoodsStocksCheckOrdersRsp,
    });
  }

  /** The batches of a goods that are in stock; with `all` also used-up ones. */
  static async getGoodsInfoBatches(
    goodsId: string,
    all: boolean,
    clinicId = "",
    pharmacyNo?: number,
  ): Promise<GoodsBatchInfo[] | undefined> {
    // a head office sees the whole chain, where the numbers of pharmacies aren't unique
    const isHeadOffice = userCenter.clinic?.isChainAdminClinic;
    const queryParameters = { all: all ? 1 : "", clinicId, pharmacyNo: isHeadOffice ? undefined : pharmacyNo };
    const rsp = await KIVApiNetwork.get<GetGoodsInventoryBatchInfoRsp | undefined>(`goods/${goodsId}/stocks/batches`, {
      queryParameters,
      clearUndefined: true,
      clazz: GetGoodsInventoryBatchInfoRsp,
    });
    if (!isHeadOffice || pharmacyNo === undefined || pharmacyNo === allPharmacies) return rsp?.rows;
    // the answer may contain other store rooms of the clinic
    const place = clinicId || userCenter.clinic?.clinicId;
    return rsp?.rows?.filter(
      (batch) => (batch.clinicId ?? place) !== place || (batch.pharmacyNo ?? pharmacyNo) === pharmacyNo,
    );
  }

  /** One page of the goods in stock. */
  static getGoodsInventoryInfo(query: GoodsInventoryQuery): Promise<GetGoodsInventoryInfoRsp> {
    const queryParameters = { ...query };
    return KIVApiNetwork.get("goods/", { queryParameters, clearUndefined: true, clazz: GetGoodsInventoryInfoRsp });
  }

  /** The change of a goods' price that is in progress. If its details can't be loaded, the price stays locked. */
  static async getPriceAdjustment(
    goods: GoodsInventoryInfo | undefined,
  ): Promise<InventoryGoodsAdjustInfo | undefined> {
    const itemId = goods?.priceAdjustItemId;
    const unknown = { status: PriceAdjustmentItemStatus.REVIEW, statusName: "未完成" };
    return itemId
      ? GoodsAgent.fetchPriceItemInfo(itemId).catch(() => Object.assign(new InventoryGoodsAdjustInfo(), unknown))
      : undefined;
  }

  /** Goods with their stock in one pharmacy. */
  static getStockInPharmacyGoodsInfoList(request: {
    pharmacyNo?: number;
    goodsIds: string[];
    clinicId?: string;
    pharmacyType?: PharmacyType;
  }): Promise<GoodsInfo[]> {
    return GoodsAgent.searchGoodsByIds(request);
  }

  /** What the employee has chosen: a store room or `allStoreRooms`. `StoreRooms` tells what follows from it. */
  static getCurrentPharmacy(): PharmacyListItem | undefined {
    const pharmacy = clinicSharedPreferences.getObject<object>(INVENTORY_CURRENT_PHARMACY);
    return pharmacy && JsonMapper.deserialize(PharmacyListItem, pharmacy);
  }

  static setCurrentPharmacy(currentPharmacy: PharmacyListItem | undefined): void {
    clinicSharedPreferences.setObject(INVENTORY_CURRENT_PHARMACY, currentPharmacy);
    InventoryInPublisher.next();
  }
}
