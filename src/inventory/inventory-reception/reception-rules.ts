import type { PharmacyListItem } from "@/data/goods/pharmacy";
import type { EmployeesMeConfig } from "@/user-center/employees-me-config";
import { userCenter } from "@/user-center/user-center";
import { InventoryReceptionOrderStatus } from "./data/reception-codes";
import type { InventoryReceptionOrderDetail } from "./data/reception-orders";

const { waitAudit, waitOutConfirm, waitInConfirmed } = InventoryReceptionOrderStatus;

/** The store room in which the employee works; undefined means all of the clinic's. */
export type Here = PharmacyListItem | undefined;

export const maySeePrices = (employee: EmployeesMeConfig | undefined): boolean =>
  !!employee?.employeeDataPermission?.inventory?.isCanSeeObtainGoodsPrice;

const isOurs = ({ organ }: InventoryReceptionOrderDetail): boolean =>
  !organ?.id || organ.id === userCenter.clinic?.clinicId;

/**
 * Whether the employee can act for a side of the order. A head office also sees its clinics' orders, but can't act for
 * them.
 */
export function speaksFor(
  order: InventoryReceptionOrderDetail,
  side: PharmacyListItem | undefined,
  here: Here,
): boolean {
  return !!side && isOurs(order) && side.no === (here?.no ?? side.no);
}

/**
 * Whether the employee can give a side's answer. A department has no store room: whoever picks its goods up answers for
 * it, or who looks after all store rooms.
 */
function answersFor(order: InventoryReceptionOrderDetail, side: PharmacyListItem | undefined, here: Here): boolean {
  if (side) return speaksFor(order, side, here);
  return isOurs(order) && (here?.no === undefined || order.toUser?.id === userCenter.employee?.id);
}

export function waitsForUs(order: InventoryReceptionOrderDetail, here: Here): boolean {
  const { status, outPharmacy, inPharmacy } = order;
  if (status === waitAudit) return !!userCenter.clinic?.isChainAdminClinic;
  if (status === waitOutConfirm) return answersFor(order, outPharmacy, here);
  return status === waitInConfirmed && answersFor(order, inPharmacy, here);
}

/** Whether the order can be revoked. Its creator can do so while it is waiting for somebody else. */
export const mayRevoke = (order: InventoryReceptionOrderDetail, here: Here): boolean =>
  [waitAudit, waitOutConfirm, waitInConfirmed].includes(order.status!) &&
  answersFor(order, order.ownPharmacy, here) &&
  !waitsForUs(order, here);
