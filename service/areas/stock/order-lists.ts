import { isWithin } from "../../dates";
import type { ServiceContext } from "../../http";
import { allPharmacies } from "../goods/goods-records";

/**
 * Whether an order belongs into the list that is asked for. One without a store room belongs into all. The rooms of other
 * clinics have numbers of their own.
 */
export function isInRoom(c: ServiceContext, pharmacyNo: unknown, clinicId = c.var.session.clinic.clinicId): boolean {
  const wanted = Number(c.req.query("pharmacyNo") || allPharmacies);
  if (wanted === allPharmacies || pharmacyNo === undefined) return true;
  return wanted === Number(pharmacyNo) && clinicId === c.var.session.clinic.clinicId;
}

interface ListedOrder {
  clinicId: string;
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
    isInRoom(c, order.pharmacyNo, order.clinicId) &&
    isWithin(order.created, begDate, endDate) &&
    (!status || order.status === Number(status)) &&
    (!withGoodsId || lines.some(({ goodsId }) => goodsId === withGoodsId))
  );
}
