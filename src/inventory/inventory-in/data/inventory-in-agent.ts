/*
 * Sends stock-in orders, drafts and supplier queries to the service and turns replies into the
 * classes that the pages use. Changes to orders go through `told`, which ties them to
 * `InventoryInPublisher`; calls on an existing draft go through `orGone`, which ties them to the
 * observer of the drafts. Creating and deleting a draft also notify that observer directly once
 * the service has answered. Dates of lines are turned into days on copies just before sending, so
 * callers can send the same request again.
 */
import { JsonMapper } from "@/common-base-module/json-mapper";
import { TimeUtils } from "@/common-base-module/time-utils";
import { GoodsAgent } from "@/data/goods/goods-agent";
import type { InventoryInItem } from "@/data/goods/stock-in-request";
import { SupplierItem } from "@/data/goods/supplier";
import { InventoryInPublisher } from "@/inventory/data/inventory-events";
import { announced, type OrdersQuery, tellingIfGone, withDays } from "@/inventory/orders/data/order-calls";
import { KIVApiNetwork } from "@/net/kiv-api-network";
import { InventoryInDraftManage } from "./inventory-in-draft-manage";
import { InventoryInDraftDetail, type InventoryInDraftDetailItem, type InventoryInDraftReq } from "./stock-in-drafts";
import {
  GetInventoryInRsp,
  InventoryInListRows,
  type InventoryInReq,
  type InventoryInRsp,
  InventoryInSheetPageDetails,
  type InventoryInUpdateItem,
  type PutInStockOrderDetailReq,
} from "./stock-in-orders";

export interface InventoryInQuery extends OrdersQuery {
  supplierId?: string | undefined;
  status?: number | undefined;
  type?: number | undefined;
}

export interface SupplierQuery {
  clinicId?: string | undefined;
  keyword?: string;
  offset?: number;
  limit?: number;
  status?: string;
  pharmacyType?: number | undefined;
}

/** Named as in a list of orders, or as in the draft itself. */
interface DraftRow {
  created?: string;
  lastModified?: string;
  /**
   * A plain name in a list of orders, an object with a name in a draft. `getStockInDrafts` brings
   * both to the plain name.
   */
  supplier?: { name?: string } | string | null;
}

const orders = "goods/stocks/in/orders";
const drafts = "goods/stocks/in/draft";

/** Stock-in orders, their drafts at the service, and suppliers. */
export class InventoryInAgent {
  /** Orders changed. */
  static readonly InventoryInPublisher = InventoryInPublisher;

  static getInventoryIn(query: InventoryInQuery): Promise<GetInventoryInRsp> {
    return KIVApiNetwork.get(orders, {
      queryParameters: withDays(query),
      clearUndefined: true,
      clazz: GetInventoryInRsp,
    });
  }

  /** Goods come in, or go back to the supplier. */
  static addInventory(req: InventoryInReq): Promise<InventoryInRsp> {
    // A request without a list is sent with an empty one, since `withLineDays` falls back to that.
    return told(KIVApiNetwork.post(orders, { body: { ...req, list: withLineDays(req.list) } }));
  }

  static getInventoryInSheetDetails({
    id,
    ...queryParameters
  }: {
    id: string;
    /** "1": the lines tell what can still be returned */
    withReturnLeft?: string;
    withStockId?: string;
  }): Promise<InventoryInSheetPageDetails> {
    // The id goes into the path only; what remains of the argument becomes the query.
    return KIVApiNetwork.get(`${orders}/${id}`, { queryParameters, clazz: InventoryInSheetPageDetails });
  }

  /** Also of an order that is booked. */
  static updateInventoryInOrderInfo({
    id,
    ...body
  }: {
    id: string;
    supplierId?: string | undefined;
    outOrderNo?: string | undefined;
  }): Promise<unknown> {
    return told(KIVApiNetwork.put(`${orders}/${id}/orderinfo`, { body }));
  }

  /** Changes one line. */
  static putInStockOrderMedicine({
    orderId,
    medicineId,
    ...line
  }: { orderId: string; medicineId: string } & Partial<InventoryInUpdateItem>): Promise<unknown> {
    // `withLineDays` works on lists, so the single line is wrapped for it and taken out again.
    return told(KIVApiNetwork.put(`${orders}/${orderId}/${medicineId}`, { body: withLineDays([line])[0] }));
  }

  static async putInStockOrderDetail({ id, ...req }: PutInStockOrderDetailReq): Promise<void> {
    await told(KIVApiNetwork.put(`${orders}/${id}`, { body: { ...req, list: withLineDays(req.list) } }));
  }

  static async putInStockOrderRevoke(orderId: string): Promise<void> {
    await told(KIVApiNetwork.put(`${orders}/${orderId}/revoke`));
  }

  /** The head office's verdict on a clinic's order. */
  static async reviewStockInOrder(orderId: string, pass: boolean, comment?: string): Promise<void> {
    // The service takes the verdict as 1 or 0, not as a boolean.
    await told(KIVApiNetwork.put(`${orders}/${orderId}/review`, { body: { pass: pass ? 1 : 0, comment } }));
  }

  /** The clinic's answer to what the head office ordered for it. `pharmacyNo`: into another store room. */
  static async confirmStockInOrder(
    orderId: string,
    pass: boolean,
    comment?: string,
    pharmacyNo?: number,
  ): Promise<void> {
    await told(
      KIVApiNetwork.put(`${orders}/${orderId}/confirm`, { body: { pass: pass ? 1 : 0, comment, pharmacyNo } }),
    );
  }

  /** The drafts that the service keeps, as rows of the list of orders. */
  static async getStockInDrafts(pharmacyNo?: number): Promise<InventoryInListRows[]> {
    const found = await KIVApiNetwork.get<{ rows?: DraftRow[] } | undefined>(drafts, {
      queryParameters: { pharmacyNo },
      clearUndefined: true,
    });
    // Renames the dates of a draft to those of an order row. As `row` is spread after them, a
    // `createdDate` that the service sends itself wins over `created`. A supplier of null also has
    // the type "object", so `?.` is needed and yields undefined. For example, `{ created: d,
    // supplier: { name: "A" } }` becomes a row with `createdDate` d and supplier "A".
    return (found?.rows ?? []).map(({ created, lastModified, supplier, ...row }) =>
      JsonMapper.deserialize(InventoryInListRows, {
        createdDate: created,
        lastModifiedDate: lastModified,
        ...row,
        supplier: typeof supplier === "object" ? supplier?.name : supplier,
        isOnlineDraft: true,
      }),
    );
  }

  static async getStockInDraftDetail(draftId: string): Promise<InventoryInDraftDetail> {
    const draft: InventoryInDraftDetail = await orGone(
      KIVApiNetwork.get(`${drafts}/${draftId}`, { clazz: InventoryInDraftDetail }),
    );
    // Fills in the lines of this draft in place, so it must be awaited before the draft is handed
    // out.
    await addGoods(draft.list ?? []);
    return draft;
  }

  static async createStockInDraft(body: InventoryInDraftReq): Promise<InventoryInDraftDetail> {
    const draft = await KIVApiNetwork.post(drafts, { body: draftBody(body), clazz: InventoryInDraftDetail });
    // Reached only if the service has taken the draft; a failed request throws before it.
    InventoryInDraftManage.inventoryInDraftManageInstance.draftObserver.next();
    return draft;
  }

  /**
   * Unlike creating and deleting, a successful update sends no `next()` of its own here.
   */
  static putStockInDraftDetail(draftId: string, body: InventoryInDraftReq): Promise<InventoryInDraftDetail> {
    return orGone(KIVApiNetwork.put(`${drafts}/${draftId}`, { body: draftBody(body), clazz: InventoryInDraftDetail }));
  }

  static async deleteStockInDraft(draftId: string): Promise<void> {
    await orGone(KIVApiNetwork.delete(`${drafts}/${draftId}`));
    InventoryInDraftManage.inventoryInDraftManageInstance.draftObserver.next();
  }

  static async getSupplierList(query: SupplierQuery): Promise<SupplierItem[]> {
    // The empty strings are defaults that `query` overrides. A key that is passed as undefined
    // overrides its default too.
    const found = await KIVApiNetwork.get<{ rows?: object[] } | undefined>("goods/supplier/search", {
      queryParameters: { keyword: "", offset: "", limit: "", status: "", ...query },
      clearUndefined: true,
    });
    return (found?.rows ?? []).map((row) => JsonMapper.deserialize(SupplierItem, row));
  }

  /** Suppliers of that name. */
  static checkRepeatSupplier(name: string): Promise<SupplierItem[]> {
    return KIVApiNetwork.get("goods/supplier/check-name", { queryParameters: { name } });
  }

  /** Suppliers with that licence. */
  static checkRepeatLicense(license: string): Promise<SupplierItem[]> {
    return KIVApiNetwork.get("goods/supplier/check-license", { queryParameters: { license } });
  }

  static addNewSupplier(supplier: Partial<SupplierItem>): Promise<SupplierItem> {
    return KIVApiNetwork.post("goods/supplier", { body: supplier, clazz: SupplierItem });
  }
}

/** A draft's lines may name their goods by the id alone. */
async function addGoods(lines: readonly InventoryInDraftDetailItem[]): Promise<void> {
  // Lines that already have their goods are left alone, and so are those without an id, for which
  // there is nothing to look up.
  const unnamed = lines.filter(({ goods, goodsId }) => !goods && goodsId);
  if (unnamed.length === 0) return;
  // Each id is asked for once: three lines with the ids a, b and a lead to a request for a and b,
  // and both lines of a then share one goods object.
  const goodsIds = [...new Set(unnamed.map(({ goodsId }) => goodsId!))];
  const found = await GoodsAgent.searchGoodsByIds({ goodsIds });
  for (const line of unnamed) {
    const goods = found.find(({ id }) => id === line.goodsId);
    // Goods that aren't found leave the line without any instead of failing the whole draft.
    // `lineFault` reports a line that has no `goodsInfo`.
    if (goods) line.goods = goods;
  }
}

/**
 * For calls that need a draft to exist. The manager's instance is read at each call, not while the
 * module is loading.
 */
const orGone = <T>(request: Promise<T>) =>
  tellingIfGone(request, InventoryInDraftManage.inventoryInDraftManageInstance.draftObserver);

/**
 * For whatever changes an order. The event follows a success; a refused order causes none.
 */
const told = <T>(request: Promise<T>) => announced(request, InventoryInPublisher);

/** Days have no time of day on the wire. The lines stay as they are: a forced order sends them again. */
const withLineDays = (list: readonly InventoryInItem[] = []) =>
  list.map((line) => ({
    ...line,
    expiryDate: TimeUtils.formatDate(line.expiryDate),
    productionDate: TimeUtils.formatDate(line.productionDate),
  }));

/**
 * The zeros stand in only for undefined, not for null. The three named fields are taken out of
 * `others`, so spreading it last can't undo the defaults or the formatted days.
 */
const draftBody = ({ pharmacyNo = 0, pharmacyType = 0, list, ...others }: InventoryInDraftReq) => ({
  pharmacyNo,
  pharmacyType,
  list: withLineDays(list),
  ...others,
});
