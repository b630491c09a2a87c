import { KIVApiNetwork } from "@/net/kiv-api-network";

/** The number of tasks in each area. */
export class PortalTodoDetail {
  /** bills to be paid */
  cashier?: number;
  childHealthEmployee?: number;
  examination?: number;
  /** goods that will expire soon */
  expiredWarn?: number;
  implNationalWarningCount?: number;
  mallWaitingPaidOrderCount?: number;
  outpatientEmployee?: number;
  pharmacy?: number;
  profitRatWarn?: number;
  registration?: number;
  setting?: number;
  stockIn?: number;
  stockOut?: number;
  stockSocialDiagnosisTreatmentWarn?: number;
  stockSocialGoodsWarn?: number;
  stockTransIn?: number;
  stockTransOut?: number;
  /** goods that are running out */
  stockWarn?: number;
}

export class PortalAgent {
  static getPortalTodoDetail(): Promise<PortalTodoDetail | undefined> {
    return KIVApiNetwork.get<PortalTodoDetail | undefined>("portal/todos", { clazz: PortalTodoDetail });
  }
}
