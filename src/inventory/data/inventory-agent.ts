import { Subject } from "rxjs";
import { clinicSharedPreferences } from "@/base-business/preferences";
import { JsonMapper, JsonProperty } from "@/common-base-module/json-mapper";
import { TimeUtils } from "@/common-base-module/time-utils";
import { GoodsAgent } from "@/data/goods/goods-agent";
import type { GoodsInfo } from "@/data/goods/goods-info";
import type { PharmacyType } from "@/data/goods/goods-types";
import { PharmacyListItem } from "@/data/goods/pharmacy";
import { KIVApiNetwork } from "@/net/kiv-api-network";
import { userCenter } from "@/user-center/user-center";
import { InventoryCheckDetail } from "../inventory-check/data/check-detail";
import { CoCheckTaskData, type StockCheckTaskReq } from "../inventory-check/data/co-check-task-data";
import { GetGoodsStocksCheckOrdersRsp, type GoodsCheckOrdersQuery } from "./check-orders";
import { GetGoodsInventoryBatchInfoRsp, type GoodsBatchInfo } from "./goods-batch-info";
import { GetGoodsInventoryInfoRsp, type GoodsInventoryQuery } from "./goods-inventory-info";
import { allPharmacies } from "./inventory-codes";
import { InventoryInPublisher } from "./inventory-events";
import { CheckTaskDetails, StockCheckTaskInfo } from "./stock-check-task";

const INVENTORY_CURRENT_PHARMACY = "inventory_current_pharmacy";

type JobIds = Record<"taskId" | "parentTaskId", string | undefined>;

class StockCheckTasks {
  @JsonProperty({ type: Array, clazz: StockCheckTaskInfo })
  taskInfos?: StockCheckTaskInfo[];
}

/** What all inventory areas ask of the stock, and by what they tell each other that it changed. */
export class InventoryAgent {
  /** Stock checks were submitted or deleted. */
  static readonly taskStatusPublisher = new Subject<void>();
  /** The stock, the prices or the records of some goods changed. */
  static readonly medicineRefreshPublisher = new Subject<void>();
  /** Somebody else deleted or changed the part of a shared check that is being counted. */
  static readonly subTaskErrorPublisher = new Subject<void>();
  /** An order was made or handled: what waits to be done changed. */
  static readonly refreshDashboardTodoCount = new Subject<void>();

  /** The shared stock checks that concern the employee. */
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

  /** The lines of a part; of a full check, those of all its parts and behind them what nobody has counted. Without `limit`: all. */
  static getStockCheckTaskJob(params: JobIds & { offset?: number; limit?: number }): Promise<CoCheckTaskData> {
    const options = { queryParameters: { ...params }, clearUndefined: true, clazz: CoCheckTaskData };
    return KIVApiNetwork.get(`goods/stock/check/cowork/job/${params.taskId}`, options);
  }

  /** Stores how far a part has come; with `submitFlag` 1, finishes the full check. */
  static postStockCheckTaskJobSubmit(
    params: Partial<JobIds & StockCheckTaskReq> & { submitFlag?: 0 | 1 },
  ): Promise<CoCheckTaskData> {
    const options = { body: { sig: "", submitFlag: 0, ...params }, clazz: CoCheckTaskData };
    return KIVApiNetwork.post(`goods/stock/check/cowork/job/${params.parentTaskId}/submit`, options);
  }

  /** A part is counted to its end. */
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

  /** The batches of a goods that hold stock; `all`: also those that are used up. */
  static async getGoodsInfoBatches(
    goodsId: string,
    all: boolean,
    clinicId = "",
    pharmacyNo?: number,
  ): Promise<GoodsBatchInfo[] | undefined> {
    // a head office looks at its whole chain, where the numbers of pharmacies mean nothing
    const isHeadOffice = userCenter.clinic?.isChainAdminClinic;
    const queryParameters = { all: all ? 1 : "", clinicId, pharmacyNo: isHeadOffice ? undefined : pharmacyNo };
    const rsp = await KIVApiNetwork.get<GetGoodsInventoryBatchInfoRsp | undefined>(`goods/${goodsId}/stocks/batches`, {
      queryParameters,
      clearUndefined: true,
      clazz: GetGoodsInventoryBatchInfoRsp,
    });
    if (!isHeadOffice || pharmacyNo === undefined || pharmacyNo === allPharmacies) return rsp?.rows;
    // the clinic that is meant has other store rooms too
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

  /** Goods with the stock of one pharmacy. */
  static getStockInPharmacyGoodsInfoList(request: {
    pharmacyNo?: number;
    goodsIds: string[];
    clinicId?: string;
    pharmacyType?: PharmacyType;
  }): Promise<GoodsInfo[]> {
    return GoodsAgent.searchGoodsByIds(request);
  }

  /** The store room that the employee has chosen, or `allStoreRooms`. */
  static getCurrentPharmacy(): PharmacyListItem | undefined {
    const pharmacy = clinicSharedPreferences.getObject<object>(INVENTORY_CURRENT_PHARMACY);
    return pharmacy && JsonMapper.deserialize(PharmacyListItem, pharmacy);
  }

  /** Whose stock and orders are listed: of the chosen store room, else of all that there are. Nothing where a clinic has only one. */
  static listedPharmacy(
    config = userCenter.inventoryClinicConfig,
    chosen = InventoryAgent.getCurrentPharmacy()?.no,
  ): PharmacyListItem | undefined {
    const choices = config?.pharmacyChoices(userCenter.clinic, userCenter.employee?.id) ?? [];
    return choices.find(({ no }) => no === chosen) ?? choices[0];
  }

  /**
   * The clinic's own store room for which the employee writes orders: the chosen one, or else the first that he
   * belongs to. Nothing where a clinic has only one.
   */
  static workingPharmacy(
    config = userCenter.inventoryClinicConfig,
    chosen = InventoryAgent.getCurrentPharmacy()?.no,
  ): PharmacyListItem | undefined {
    if (!config?.isOpenMultiplePharmacy) return undefined;
    const rooms = config.visiblePharmacyList(userCenter.clinic, userCenter.employee?.id);
    return rooms.find(({ no }) => no === chosen) ?? rooms[0];
  }

  static setCurrentPharmacy(currentPharmacy: PharmacyListItem | undefined): void {
    clinicSharedPreferences.setObject(INVENTORY_CURRENT_PHARMACY, currentPharmacy);
    InventoryInPublisher.next();
  }
}
