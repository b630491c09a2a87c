import { JsonProperty } from "@/common-base-module/json-mapper";
import { KIVApiNetwork } from "@/net/kiv-api-network";
import { StockCheckTaskInfo } from "./stock-check-task";

class StockCheckTasks {
  @JsonProperty({ type: Array, clazz: StockCheckTaskInfo })
  taskInfos?: StockCheckTaskInfo[];
}

export class InventoryAgent {
  /** The shared stock checks that concern the employee. */
  static async getStockCheckTasks(): Promise<StockCheckTaskInfo[] | undefined> {
    const rsp = await KIVApiNetwork.get<StockCheckTasks | undefined>("goods/stock/check/cowork/tasks", {
      clazz: StockCheckTasks,
    });
    return rsp?.taskInfos;
  }
}
