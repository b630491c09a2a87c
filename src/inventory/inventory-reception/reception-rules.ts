import type { PharmacyListItem } from "@/data/goods/pharmacy";
import type { EmployeesMeConfig } from "@/user-center/employees-me-config";
import { userCenter } from "@/user-center/user-center";
import { InventoryReceptionOrderStatus } from "./data/reception-codes";
import type { InventoryReceptionOrderDetail } from "./data/reception-orders";

const { waitAudit, waitOutConfirm, waitInConfirmed } = InventoryReceptionOrderStatus;

/** The store room that the employee works in; without a number all of the clinic's. */
export type Here = PharmacyListItem | undefined;

export const maySeePrices = (employee: EmployeesMeConfig | undefined): boolean =>
  !!employee?.employeeDataPermission?.inventory?.isCanSeeObtainGoodsPrice;

/** Whether the employee speaks for a side of an order. A head office also sees those of its clinics. */
export function speaksFor(
  { organ }: InventoryReceptionOrderDetail,
  side: PharmacyListItem | undefined,
  here: Here,
): boolean {
  const isOurs = !organ?.id || organ.id === userCenter.clinic?.clinicId;
  return !!side && isOurs && side.no === (here?.no ?? side.no);
}

export function waitsForUs(order: InventoryReceptionOrderDetail, here: Here): boolean {
  const { status, outPharmacy, inPharmacy } = order;
  if (status === waitAudit) return !!userCenter.clinic?.isChainAdminClinic;
  if (status === waitOutConfirm) return speaksFor(order, outPharmacy, here);
  return status === waitInConfirmed && speaksFor(order, inPharmacy, here);
}

/** Who wrote an order may take it back while it waits for somebody else. */
export const mayRevoke = (order: InventoryReceptionOrderDetail, here: Here): boolean =>
  [waitAudit, waitOutConfirm, waitInConfirmed].includes(order.status!) &&
  speaksFor(order, order.ownPharmacy, here) &&
  !waitsForUs(order, here);
