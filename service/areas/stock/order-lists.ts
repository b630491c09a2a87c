import { isWithin } from "../../dates";
import type { ServiceContext } from "../../http";
import { allPharmacies } from "../goods/goods-records";

/**
 * Whether an order belongs in the requested list of a store room. Orders without a store room belong in every list.
 * Those of other clinics only belong in the list of all rooms, because each clinic numbers its rooms itself.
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

/**
 * Whether an order matches the requested store room, period and status, and contains the requested goods in its
 * `lines`.
 */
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
