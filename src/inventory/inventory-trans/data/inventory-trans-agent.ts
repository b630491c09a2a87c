/*
 * Talks to the service about transfer orders. The two reading methods have the answer mapped to
 * its class, while the five that make or change an order wrap their request in `told`, which hands
 * it to `announced` together with the shared publisher. A new writing method has to go through
 * `told` as well, or subscribers of the publisher don't learn of its change.
 */
import { Subject } from "rxjs";
import { OnlineDrafts } from "@/inventory/orders/data/online-drafts";
import { announced, type OrdersQuery, withDays } from "@/inventory/orders/data/order-calls";
import { KIVApiNetwork } from "@/net/kiv-api-network";
import type { InventoryTransMode } from "./transfer-codes";
import { GetInventoryTransListRsp, InventoryTransOrderDetail } from "./transfer-orders";
import type { PostInventoryTransDetailReqBody, PutConformTransOrderReqBody, TransDecision } from "./transfer-requests";

interface InventoryTransQuery extends OrdersQuery {
  transType: InventoryTransMode;
  status?: number | undefined;
  fromOrganId?: string | undefined;
  toOrganId?: string | undefined;
}

/**
 * Has to stand above the class: the static `onlineDrafts` reads it while the class is being
 * defined.
 */
const orders = "goods/stocks/trans/orders";

/** Transfers, and their drafts at the service. */
export class InventoryTransAgent {
  /** Transfers were made or changed. */
  static readonly InventoryTransPublisher = new Subject<void>();

  static readonly onlineDrafts = new OnlineDrafts(`${orders}/draft`, InventoryTransOrderDetail);

  static getTransOrderList(query: InventoryTransQuery): Promise<GetInventoryTransListRsp> {
    return KIVApiNetwork.get(orders, {
      queryParameters: withDays(query),
      clearUndefined: true,
      clazz: GetInventoryTransListRsp,
    });
  }

  static getTransOrderDetail(id: string): Promise<InventoryTransOrderDetail> {
    return KIVApiNetwork.get(`${orders}/${id}`, { clazz: InventoryTransOrderDetail });
  }

  static postTransOrder(body: PostInventoryTransDetailReqBody): Promise<unknown> {
    return told(KIVApiNetwork.post(orders, { body }));
  }

  /** The issuing side's answer, with the lines as it will send them. */
  static putConfirmTransOrderOut(id: string, body: PutConformTransOrderReqBody): Promise<unknown> {
    return told(KIVApiNetwork.put(`${orders}/out-confirm/${id}`, { body }));
  }

  static putConfirmTransOrderIn(id: string, body: PutConformTransOrderReqBody): Promise<unknown> {
    return told(KIVApiNetwork.put(`${orders}/in-confirm/${id}`, { body }));
  }

  /**
   * The head office's answer. It carries the decision alone, without lines, unlike the two
   * confirmations.
   */
  static putReviewTransOrder(id: string, body: TransDecision): Promise<unknown> {
    return told(KIVApiNetwork.put(`${orders}/review/${id}`, { body }));
  }

  static putRevokeTransOrder(id: string, transType: InventoryTransMode | undefined): Promise<unknown> {
    return told(KIVApiNetwork.put(`${orders}/revoke/${id}`, { body: { transType } }));
  }
}

/**
 * Can stand below the class that uses it, because it is only read when a method is called, after
 * the module has loaded.
 */
const told = (request: Promise<unknown>) => announced(request, InventoryTransAgent.InventoryTransPublisher);
