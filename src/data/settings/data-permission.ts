import { session } from "@/base-business/session";
import {
  type CashierDataPermission,
  CheckAccountConfig,
  type CrmDataPermission,
  type DashboardDataPermission,
  type DataPermissionSettings,
  type InventoryDataPermission,
  isPermitted,
  type NamedPermission,
  type OutpatientDataPermission,
  PermittedTo,
  type RegistrationDataPermission,
} from "./setting-codes";

type PatientPermission = {
  [K in keyof CrmDataPermission]: CrmDataPermission[K] extends NamedPermission ? K : never;
}[keyof CrmDataPermission];

const signedInEmployee = () => ({ id: session.employeeId, isManager: session.clinic?.isManager });

/** Tells who can change the payment method, for employees who can't. */
function whoModifiesPayMode(permitted = PermittedTo.everybody): string {
  if (permitted === PermittedTo.everybody) return "有收费权限的成员可修改";
  return permitted === PermittedTo.mustReserveEmployee ? "仅指定成员可修改" : "仅管理员可修改";
}

/** What the clinic permits its employees to see and do. Any group may be missing. */
export class DataPermission implements Partial<DataPermissionSettings> {
  inventory?: InventoryDataPermission;
  registration?: RegistrationDataPermission;
  cashier?: CashierDataPermission;
  crm?: CrmDataPermission;
  dashboard?: DashboardDataPermission;
  outpatient?: OutpatientDataPermission;

  /** Whether the signed-in employee may see or change this detail of a patient. Undefined if there is no such setting. */
  can(permission: PatientPermission): boolean | undefined {
    const { type, employees } = this.crm?.[permission] ?? {};
    return type === undefined ? undefined : isPermitted(type, signedInEmployee(), employees);
  }

  /**
   * Whether the signed-in employee may change selling prices. Where only the service can tell he may try, since it checks
   * every change: without a setting, and for roles and leading staff.
   */
  get canAdjustGoodsPrice(): boolean {
    const { goodsAdjustPrice, employees, roles = [] } = this.inventory?.goodsAdjustPriceConfig ?? {};
    if (goodsAdjustPrice === undefined || goodsAdjustPrice === PermittedTo.management || roles.length > 0) return true;
    return isPermitted(goodsAdjustPrice, signedInEmployee(), employees);
  }

  get cashierNotAllowedCheckAccount(): boolean {
    return this.dashboard?.chargerPermission === CheckAccountConfig.notCheck;
  }

  get doctorNotAllowedOutpatientFee(): boolean {
    return this.dashboard?.doctorOutpatientFee === 0;
  }

  get doctorNotAllowedRegistrationFee(): boolean {
    return this.dashboard?.doctorRegistrationFee === 0;
  }

  /** who can change the payment method of a charged sheet */
  get cashierModifyPayModeTypeStr(): string {
    return whoModifiesPayMode(this.cashier?.modifyPayMode);
  }

  /** who can change the payment method of a registration fee */
  get registrationModifyPayModeTypeStr(): string {
    return whoModifiesPayMode(this.registration?.modifyPayMode);
  }
}
