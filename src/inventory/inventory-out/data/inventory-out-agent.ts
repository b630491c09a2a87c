import { Subject } from "rxjs";
import { assignPresent } from "@/common-base-module/merge";
import { GetInventoryInRsp } from "@/inventory/inventory-in/data/stock-in-orders";
import { OnlineDrafts } from "@/inventory/orders/data/online-drafts";
import { announced, type OrdersQuery, withDays } from "@/inventory/orders/data/order-calls";
import { type InventoryOutBatch, InventoryOutSheetList } from "@/inventory/orders/data/take-out-order";
import { KIVApiNetwork } from "@/net/kiv-api-network";
import { GetInventoryOutRsp, InventoryOutSheetDetails } from "./stock-out-orders";
import type {
  PostFinishRevertReq,
  PostGoodsStocksOutOrdersReq,
  PutGoodsStocksOutOrdersReqItem,
} from "./stock-out-requests";

export interface InventoryOutQuery extends OrdersQuery {
  type?: number | undefined;
  status?: number | undefined;
  pharmacyType?: number | undefined;
  transferMode?: number | undefined;
}

export interface DeliveriesQuery extends OrdersQuery {
  type?: number | undefined;
  /** received the goods */
  clinicId?: string | undefined;
}

interface Decision {
  comment: string;
  /** of the order as it was read: one that has changed since is not decided on */
  lastModifiedDate: Date | undefined;
}

const orders = "goods/stocks/out/orders";

/** While an order is written, each line names one batch at most. Drafts of other clients can have several in a line. */
function withSingleBatches(order: InventoryOutSheetDetails): InventoryOutSheetDetails {
  order.list = order.list?.flatMap(({ batchs = [], ...line }) => {
    const isDivided = batchs.length > 1 || (!line.batchId && !!batchs[0]?.batchId);
    const parts = isDivided ? batchs : [undefined];
    return parts.map((batch) =>
      assignPresent(
        Object.assign(new InventoryOutSheetList(), line, batch && { totalCost: undefined }),
        batch && lineOf(batch),
      ),
    );
  });
  return order;
}

function lineOf(batch: InventoryOutBatch): Partial<InventoryOutSheetList> {
  const { batchId, batchNo, stockId, packageCount = 0, pieceCount = 0, packageCostPrice } = batch;
  const counts = packageCount || pieceCount ? { packageCount, pieceCount } : {};
  return { batchId, batchNo, stockId, packageCostPrice, ...counts, stock: batch };
}

/** Stock-out orders, and their drafts at the service. */
export class InventoryOutAgent {
  /** Stock-out orders or requisitions were made or changed. */
  static readonly inventoryOutStatusPublisher = new Subject<void>();

  static readonly onlineDrafts = new OnlineDrafts(`${orders}/draft`, InventoryOutSheetDetails, {
    opened: withSingleBatches,
    isUpdated: true,
  });

  static getInventoryOutList({ type, ...query }: InventoryOutQuery): Promise<GetInventoryOutRsp> {
    const queryParameters = { ...withDays(query), type: type || "", dateField: "createdDate" };
    return KIVApiNetwork.get(orders, { queryParameters, clearUndefined: true, clazz: GetInventoryOutRsp });
  }

  static getInventoryOutSheetOrderDetails(id: string): Promise<InventoryOutSheetDetails> {
    return KIVApiNetwork.get(`${orders}/${id}`, { clazz: InventoryOutSheetDetails });
  }

  /** The stock-in orders of which goods can go back to the supplier. */
  static getInventoryInOrderForOut(query: DeliveriesQuery): Promise<GetInventoryInRsp> {
    return KIVApiNetwork.get("goods/stocks/in/orders-for-stock-out", {
      queryParameters: withDays(query),
      clearUndefined: true,
      clazz: GetInventoryInRsp,
    });
  }

  static postInventoryOutSheet(body: PostGoodsStocksOutOrdersReq): Promise<unknown> {
    return told(KIVApiNetwork.post(orders, { body }));
  }

  static postFinishRevert(body: PostFinishRevertReq): Promise<unknown> {
    return told(KIVApiNetwork.post(`${orders}/revert`, { body }));
  }

  static putRevokeInventoryOutSheet(id: string): Promise<unknown> {
    return told(KIVApiNetwork.put(`${orders}/${id}/revoke`));
  }

  /** The clinic's yes to what the head office wrote off for it. */
  static putConfirmInventoryOutSheet(id: string, body: Decision): Promise<unknown> {
    return told(KIVApiNetwork.put(`${orders}/${id}/confirm`, { body }));
  }

  /** The same with other counts. */
  static putConfirmModifyInventoryOutSheet(
    id: string,
    body: Decision & { list: PutGoodsStocksOutOrdersReqItem[] },
  ): Promise<unknown> {
    return told(KIVApiNetwork.put(`${orders}/${id}`, { body }));
  }

  /** The clinic's no. */
  static putCancelInventoryOutSheet(id: string, body: Decision): Promise<unknown> {
    return told(KIVApiNetwork.put(`${orders}/${id}/cancel`, { body }));
  }

  /** The head office's verdict on a clinic's order, either way. */
  static putRefuseInventoryOutSheet(
    id: string,
    body: Decision & { list: InventoryOutSheetList[] | undefined; pass: boolean },
  ): Promise<unknown> {
    return told(KIVApiNetwork.put(`${orders}/${id}/review`, { body }));
  }
}

const told = <T>(request: Promise<T>) => announced(request, InventoryOutAgent.inventoryOutStatusPublisher);
