/*
 * Serves one list call with the stock check orders of the session's clinic and what each count
 * gained or lost. The orders are filtered by room, period and goods first. `changes` then turns
 * the counted pieces of an order into packages and money, both for the rows of the requested page
 * and for the totals over the whole filtered list. Tasks of shared checks are added to the same
 * answer. Nothing here writes to the stores.
 */
import { multiply } from "../../src/data/goods/quantities";
import { isWithin } from "../dates";
import { area, type Json, ok, page } from "../http";
import { toCent, total } from "../money";
import { Catalogue } from "../world/goods";
import { type Clinic, People } from "../world/people";
import { Pharmacies } from "../world/pharmacies";
import { type StockCheckOrder, StockChecks } from "../world/stock-checks";
import type { World } from "../world/world";
import { allPharmacies } from "./goods-records";

const statusNames: Record<number, string> = { 0: "待提交", 10: "待审核", 20: "已驳回", 30: "已完成", 40: "已撤回" };

const organ = ({ clinicId, chainId, nodeType, name, shortName }: Clinic) => ({
  id: clinicId,
  parentId: chainId,
  nodeType,
  name,
  shortName,
});

/** What was counted in the store rooms. */
export function stockChecks(world: World) {
  const checks = world.store(StockChecks);
  const people = world.store(People);
  const catalogue = world.store(Catalogue);

  const person = (id: string) => ({ id, name: people.employee(id)?.name });

  /** Gains and losses in packages, at cost and at the price of today. */
  const changes = ({ clinicId, counted }: StockCheckOrder) => {
    // A shortage gives negative figures. With 25 pieces before, 20 after and 10 pieces to a
    // package, `packages` is -5 / 10 = -0.5, and at a cost of 8 a package `cost` is -4. Goods that
    // the catalogue doesn't know are counted as one piece to a package.
    const lines = counted.map(({ goodsId, packageCostPrice, before, after }) => {
      const goods = catalogue.find(goodsId);
      const packages = (after - before) / (goods?.pieceNum ?? 1);
      const { packagePrice, piecePrice } = goods ? catalogue.pricesIn(clinicId, goods) : {};
      return {
        packages,
        cost: multiply(packages, packageCostPrice),
        sale: multiply(packages, packagePrice ?? piecePrice),
      };
    });
    return {
      countChange: toCent(lines.reduce((sum, { packages }) => sum + packages, 0)),
      costAmount: total(lines.map(({ cost }) => cost)),
      saleAmount: total(lines.map(({ sale }) => sale)),
    };
  };

  const row = (order: StockCheckOrder, clinic: Clinic): Json => ({
    id: order.id,
    orderNo: order.orderNo,
    organ: organ(clinic),
    kindCount: new Set(order.counted.map(({ goodsId }) => goodsId)).size,
    createdUser: person(order.createdUserId),
    createdDate: order.created,
    lastModifiedDate: order.created,
    comment: order.comment,
    status: order.status,
    statusName: statusNames[order.status],
    type: 0,
    pharmacy: world
      .store(Pharmacies)
      .of(order.clinicId)
      .find(({ no }) => no === order.pharmacyNo),
    ...changes(order),
  });

  return area().get("/goods/stocks/check/orders", (c) => {
    const { clinic } = c.var.session;
    const { begDate, endDate, pharmacyNo, withGoodsId } = c.req.query();
    // A missing or empty room number asks for all rooms, just as `allPharmacies` does.
    const isInRoom = (no: number) => !pharmacyNo || Number(pharmacyNo) === allPharmacies || no === Number(pharmacyNo);
    const orders = checks.orders.filter(
      (order) =>
        order.clinicId === clinic.clinicId &&
        isInRoom(order.pharmacyNo) &&
        isWithin(order.created, begDate, endDate) &&
        (!withGoodsId || order.counted.some(({ goodsId }) => goodsId === withGoodsId)),
    );
    // Worked out for every matching order, not just for those on the page, so the totals stay the
    // same while the client turns pages.
    const all = orders.map(changes);
    // The filters of the query don't apply to `coworkTasks`, which are only narrowed to the
    // clinic.
    return ok(c, {
      count: orders.length,
      rows: page(c, orders).items.map((order) => row(order, clinic)),
      stat: {
        count: toCent(all.reduce((sum, { countChange }) => sum + countChange, 0)),
        costAmount: total(all.map(({ costAmount }) => costAmount)),
        saleAmount: total(all.map(({ saleAmount }) => saleAmount)),
      },
      coworkTasks: checks.tasks
        .filter(({ clinicId }) => clinicId === clinic.clinicId)
        .map(({ taskId, taskName, status, create }) => ({
          name: taskName,
          status,
          parentTaskId: taskId,
          organ: organ(clinic),
          createdDate: create,
        })),
    });
  });
}
