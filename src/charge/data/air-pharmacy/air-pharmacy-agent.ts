import { keptForClinic } from "@/base-business/clinic-cache";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { PrescriptionFormLogisticsTraceRsp } from "@/data/patient/logistics-trace";
import { KIVApiNetwork } from "@/net/kiv-api-network";
import { PatientCardAgent } from "../payment/patient-card-agent";
import {
  type AirPharmacyCalculateForm,
  AirPharmacyCalculateRsp,
  type AirPharmacyCalculateRspForm,
  type AirPharmacyDeliveryRule,
  type AirPharmacyOrderDetail,
  type AirPharmacyPayOrder,
  AirPharmacyVendor,
  type UsageScopesItem,
  type VendorQuery,
  VirtualPharmacyConfig,
} from "./air-pharmacy-records";

/**
 * The requests about outside pharmacies, which prepare herbs and send them to patients. Call them as `ChargeAgent.x`.
 */
export class AirPharmacyAgent extends PatientCardAgent {
  /** Cached for the whole run, because it is the same for all clinics. */
  private static _usageScopeRsp?: UsageScopesItem[];

  /** The pharmacies that can supply a form. Empty if they can't be loaded; the form then keeps its pharmacy. */
  static async getVendors(params: VendorQuery): Promise<AirPharmacyVendor[]> {
    const path = "charge/air-pharmacy/list-available-vendors";
    const answer = await KIVApiNetwork.post<{ vendors?: object[] } | undefined>(path, { body: params }).catchIgnore();
    return (answer?.vendors ?? []).map((vendor) => JsonMapper.deserialize(AirPharmacyVendor, vendor));
  }

  static getVirtualVendorList(): Promise<VirtualPharmacyConfig> {
    return KIVApiNetwork.get("charge/air-pharmacy/list-virtual-pharmacy-vendors", { clazz: VirtualPharmacyConfig });
  }

  static async getUsageScopes(withCache = false): Promise<UsageScopesItem[]> {
    if (withCache && AirPharmacyAgent._usageScopeRsp) return AirPharmacyAgent._usageScopeRsp;
    const path = "charge/air-pharmacy/vendors/business-scopes";
    const { rows } = await KIVApiNetwork.get<{ rows: UsageScopesItem[] }>(path);
    AirPharmacyAgent._usageScopeRsp = rows;
    return rows;
  }

  /** The couriers that a pharmacy offers for an address. */
  static async getAirPharmacyAvailableCompany(params: object): Promise<AirPharmacyDeliveryRule[]> {
    const path = "charge/air-pharmacy/available-company";
    const options = { body: params };
    return (await KIVApiNetwork.post<{ companies: AirPharmacyDeliveryRule[] }>(path, options)).companies;
  }

  static async getAirPharmacyCalculate(params: {
    forms: AirPharmacyCalculateForm[];
  }): Promise<AirPharmacyCalculateRspForm[]> {
    const options = { body: params, clazz: AirPharmacyCalculateRsp };
    const answer = await KIVApiNetwork.post<AirPharmacyCalculateRsp | undefined>(
      "charge/air-pharmacy/calculate",
      options,
    );
    return answer?.forms ?? [];
  }

  static fetchAirPharmacySystemConfig(useCache = true): Promise<Record<string, any> | undefined> {
    return keptForClinic("airPharmacySystemConfig", useCache, () =>
      KIVApiNetwork.get("charge/air-pharmacy/system-config"),
    );
  }

  static async getAirPharmacyLogisticsTrace(
    formId: string | undefined,
    vendorId: string | undefined,
  ): Promise<PrescriptionFormLogisticsTraceRsp | undefined> {
    if (!formId) return undefined;
    const options = { queryParameters: { vendorId }, clazz: PrescriptionFormLogisticsTraceRsp };
    return KIVApiNetwork.get(`charge/air-pharmacy/${formId}/logistics-trace`, options);
  }

  /** Combines orders into one that can be paid from the clinic's wallet. Doesn't pay it yet. */
  static airPharmacyPay(orderIds: readonly string[]): Promise<AirPharmacyPayOrder> {
    return KIVApiNetwork.post("charge/air-pharmacy/pay-orders", { body: { orderIds } });
  }

  static getAirPharmacyOrders(payOrderId: string): Promise<{ orders?: AirPharmacyOrderDetail[] }> {
    return KIVApiNetwork.get(`charge/air-pharmacy/pay-orders/${payOrderId}/orders`);
  }
}
