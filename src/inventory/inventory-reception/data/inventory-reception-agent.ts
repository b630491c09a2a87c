import { TimeUtils } from "@/common-base-module/time-utils";
import { InventoryOutAgent } from "@/inventory/inventory-out/data/inventory-out-agent";
import type { InventoryPharmacyTranModeType } from "@/inventory/inventory-out/data/stock-out-codes";
import { OnlineDrafts } from "@/inventory/orders/data/online-drafts";
import { announced, type OrdersQuery } from "@/inventory/orders/data/order-calls";
import { KIVApiNetwork } from "@/net/kiv-api-network";
import { GetInventoryReceptionListRsp, InventoryReceptionOrderDetail, linesPerBatch } from "./reception-orders";
import type { LineRequest, PostInventoryReceptionDetail } from "./reception-requests";

export interface ReceptionQuery extends OrdersQuery {
  /** order types, joined with commas */
  type?: string | undefined;
  mode?: InventoryPharmacyTranModeType | undefined;
  /** of those who took the goods, joined with commas, and their departments in the same order */
  toUserId?: string | undefined;
  receiveDepartmentId?: string | undefined;
}

export interface ReviewReceptionOrdersReq {
  pass: boolean;
  comment: string;
  /** of the order as it was read: one that has changed since is not decided on */
  lastModified: Date | undefined;
  list: LineRequest[];
}

const orders = "goods/stocks/reception/orders";
const clazz = InventoryReceptionOrderDetail;

/** Requisitions, their returns, and their drafts at the service. */
export class InventoryReceptionAgent {
  static readonly onlineDrafts = new OnlineDrafts(`${orders}/draft`, InventoryReceptionOrderDetail, {
    stamp: "lastModified",
    isWhole: true,
    isUpdated: "unless forced",
    isKept: (reply?: { code?: number }) => reply?.code === 200,
    opened: (order) => Object.assign(order, { list: linesPerBatch(order.list) }),
  });

  static getInventoryReceptionList(query: ReceptionQuery): Promise<GetInventoryReceptionListRsp> {
    return search("list", query);
  }

  /** The requisitions of which goods can go back. */
  static getInventoryReceptionOrderForStockOutList(query: ReceptionQuery): Promise<GetInventoryReceptionListRsp> {
    return search("orders-for-stock-out", query);
  }

  static getInventoryReceptionDetail(id: string): Promise<InventoryReceptionOrderDetail> {
    return KIVApiNetwork.get(`${orders}/${id}`, { clazz });
  }

  static postInventoryReceptionDetail(body: PostInventoryReceptionDetail): Promise<InventoryReceptionOrderDetail> {
    return told(KIVApiNetwork.post(orders, { body, clearUndefined: true, clazz }));
  }

  static putRevokeInventoryReceptionSheet(
    id: string,
    { list }: { list: LineRequest[] },
  ): Promise<InventoryReceptionOrderDetail> {
    return told(KIVApiNetwork.put(`${orders}/revoke/${id}`, { body: { list }, clazz }));
  }

  /** The answer of the side that the goods leave: a yes locks them, in the batches and counts of `list`. */
  static putConfirmInventoryReceptionOutSheet(
    id: string,
    verdict: ReviewReceptionOrdersReq,
  ): Promise<InventoryReceptionOrderDetail> {
    return decide(`out-confirm/${id}`, verdict);
  }

  /** The answer of the side that gets the goods: a yes moves them. */
  static putConfirmInventoryReceptionInSheet(
    id: string,
    verdict: ReviewReceptionOrdersReq,
  ): Promise<InventoryReceptionOrderDetail> {
    return decide(`in-confirm/${id}`, verdict);
  }

  static reviewReceptionOrdersByReceptionOrderId(id: string, verdict: ReviewReceptionOrdersReq): Promise<unknown> {
    return decide(`review/${id}`, verdict);
  }
}

/** A list without a period says so. */
const dayText = (date: Date | undefined) => TimeUtils.formatDate(date) ?? "";

const told = <T>(request: Promise<T>) => announced(request, InventoryOutAgent.inventoryOutStatusPublisher);

const search = (path: string, query: ReceptionQuery): Promise<GetInventoryReceptionListRsp> =>
  KIVApiNetwork.post(`${orders}/${path}`, {
    body: { ...query, begDate: dayText(query.begDate), endDate: dayText(query.endDate) },
    clearUndefined: true,
    clazz: GetInventoryReceptionListRsp,
  });

const decide = (path: string, { pass, ...others }: ReviewReceptionOrdersReq): Promise<InventoryReceptionOrderDetail> =>
  told(
    KIVApiNetwork.put(`${orders}/${path}`, { body: { pass: pass ? 1 : 0, ...others }, clearUndefined: true, clazz }),
  );
