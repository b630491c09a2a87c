import { area, body, type Json, ok, page, type ServiceContext } from "../../http";
import type { OrderDraft, OrderDrafts } from "../../world/stock/order-drafts";
import { requireStockKeeper } from "../goods/suppliers";
import { isInRoom } from "./order-lists";

interface DraftRecords {
  draftRow(draft: OrderDraft): Json;
  draft(draft: OrderDraft, c: ServiceContext): Json;
}

/** The calls about the drafts of orders that take goods out of a store room or count them. */
export function orderDraftCalls(drafts: OrderDrafts, records: DraftRecords, kept?: Json) {
  const clinicOf = (c: ServiceContext) => c.var.session.clinic.clinicId;
  return area()
    .get("/", (c) => {
      requireStockKeeper(c);
      const { items, total } = page(c, drafts.of(clinicOf(c)), Number.POSITIVE_INFINITY);
      return ok(c, { rows: items.map((draft) => records.draftRow(draft)), total });
    })
    .put("/:id", async (c) => {
      requireStockKeeper(c);
      drafts.change(clinicOf(c), c.req.param("id"), await body(c));
      return ok(c, kept);
    })
    .post("/", async (c) => {
      requireStockKeeper(c);
      const request = await body(c);
      // a draft that was saved before has an id
      if (request.id) drafts.change(clinicOf(c), request.id, request);
      else drafts.add(c.var.session, request);
      return ok(c, kept);
    })
    .get("/:id", (c) => {
      requireStockKeeper(c);
      return ok(c, records.draft(drafts.find(clinicOf(c), c.req.param("id")), c));
    })
    .delete("/:id", (c) => {
      requireStockKeeper(c);
      drafts.remove(clinicOf(c), c.req.param("id"));
      return ok(c);
    });
}

/** The calls about the drafts of one kind of order, to be mounted at their path. */
export function draftCalls(drafts: OrderDrafts, records: DraftRecords) {
  const clinicOf = (c: ServiceContext) => c.var.session.clinic.clinicId;
  return area()
    .get("/", (c) => {
      requireStockKeeper(c);
      // what a head office orders for a clinic belongs to none of its own store rooms
      const roomOf = ({ toOrganId = clinicOf(c), pharmacyNo }: Json) =>
        toOrganId === clinicOf(c) ? pharmacyNo : undefined;
      const all = drafts.of(clinicOf(c)).filter(({ request }) => isInRoom(c, roomOf(request)));
      return ok(c, { rows: all.map((draft) => records.draftRow(draft)), total: all.length });
    })
    .post("/", async (c) => {
      requireStockKeeper(c);
      return ok(c, records.draft(drafts.add(c.var.session, await body(c)), c));
    })
    .get("/:id", (c) => {
      requireStockKeeper(c);
      return ok(c, records.draft(drafts.find(clinicOf(c), c.req.param("id")), c));
    })
    .put("/:id", async (c) => {
      requireStockKeeper(c);
      return ok(c, records.draft(drafts.change(clinicOf(c), c.req.param("id"), await body(c)), c));
    })
    .delete("/:id", (c) => {
      requireStockKeeper(c);
      return ok(c, records.draft(drafts.remove(clinicOf(c), c.req.param("id")), c));
    });
}
