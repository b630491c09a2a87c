import type { PharmacyListItem } from "@/data/goods/pharmacy";
import type { EmployeesMeConfig } from "@/user-center/employees-me-config";
import { userCenter } from "@/user-center/user-center";
import { InventoryReceptionOrderStatus } from "./data/reception-codes";
import type { InventoryReceptionOrderDetail } from "./data/reception-orders";

const { waitAudit, waitOutConfirm, waitInConfirmed } = InventoryReceptionOrderStatus;

/** The store room that the employee works in; absent where the clinic has only one. */
export type Here = PharmacyListItem | undefined;

export const maySeePrices = (employee: EmployeesMeConfig | undefined): boolean =>
  !!employee?.employeeDataPermission?.inventory?.isCanSeeObtainGoodsPrice;

/** Whether the employee speaks for a side of an order. A head office speaks for none. */
export const worksIn = (side: PharmacyListItem | undefined, here: Here): boolean =>
  !!side && !userCenter.clinic?.isChainAdminClinic && side.no === (here ?? side).no;

export function waitsForUs({ status, outPharmacy, inPharmacy }: InventoryReceptionOrderDetail, here: Here): boolean {
  if (status === waitAudit) return !!userCenter.clinic?.isChainAdminClinic;
  if (status === waitOutConfirm) return worksIn(outPharmacy, here);
  return status === waitInConfirmed && worksIn(inPharmacy, here);
}

/** Who wrote an order may take it back while it waits for somebody else. */
export const mayRevoke = (order: InventoryReceptionOrderDetail, here: Here): boolean =>
  [waitAudit, waitOutConfirm, waitInConfirmed].includes(order.status!) &&
  worksIn(order.ownPharmacy, here) &&
  !waitsForUs(order, here);
