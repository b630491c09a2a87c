import { isWithin } from "../../dates";
import type { ServiceContext } from "../../http";
import { allPharmacies } from "../goods/goods-records";

/** Whether an order belongs into the list that is asked for. One without a store room belongs into all. */
export function isInRoom(c: ServiceContext, pharmacyNo: unknown): boolean {
  const wanted = c.req.query("pharmacyNo");
  return !wanted || pharmacyNo === undefined || [allPharmacies, Number(pharmacyNo)].includes(Number(wanted));
}

interface ListedOrder {
  pharmacyNo?: number | undefined;
  created: Date;
  status: number;
}

/** The same by store room, period and state, and by a goods among the order's `lines`. */
export function isAskedFor(
  c: ServiceContext,
  order: ListedOrder,
  lines: readonly { goodsId?: string | undefined }[],
): boolean {
  const { begDate, endDate, status, withGoodsId } = c.req.query();
  return (
    isInRoom(c, order.pharmacyNo) &&
    isWithin(order.created, begDate, endDate) &&
    (!status || order.status === Number(status)) &&
    (!withGoodsId || lines.some(({ goodsId }) => goodsId === withGoodsId))
  );
}
