/*
 * Asks the service about couriers, delivery fees, saved addresses, bargaining rules and the sheets
 * of a patient's order. Nothing is kept here: each method sends one request and hands on the
 * reply, in most cases as instances of the record classes. The methods that take a region build
 * their query with `region`, so that all three ids are present even if the caller knows only one.
 */
import { JsonMapper } from "@/common-base-module/json-mapper";
import { LogUtils } from "@/common-base-module/log";
import { DeliveryCompany, DeliveryInfo } from "@/data/patient/delivery-info";
import { KIVApiNetwork } from "@/net/kiv-api-network";
import { AirPharmacyAgent } from "./air-pharmacy/air-pharmacy-agent";
import type { BargainingBusinessKey } from "./charge-codes";
import { ChargeBargainingRule, DeliveryFeeRule } from "./charge-settings";

/** `type` 1 finds only addresses to which the clinic delivers. */
export interface DeliveryAddressQuery {
  /**
   * Either member may be undefined; `getDeliverList` then leaves it out of the query.
   */
  patientId?: string | undefined;
  type?: number | undefined;
}

/** Requests about delivery and bargaining. Call them as `ChargeAgent.x`. */
export class ChargeDeliveryAgent extends AirPharmacyAgent {
  /** All couriers of the clinic for an address. Use `scene` 1 for a virtual pharmacy. */
  static async getDeliverCompanies(
    addressProvinceId?: string,
    addressCityId?: string,
    addressDistrictId?: string,
    scene = 0,
  ): Promise<DeliveryCompany[]> {
    const queryParameters = { ...region(addressProvinceId, addressCityId, addressDistrictId), scene };
    const answer = await KIVApiNetwork.get<{ deliveryCompanies: object[] }>("charge/delivery/companies", {
      queryParameters,
    });
    // The list has no fallback here: if the reply lacks `deliveryCompanies`, the promise rejects.
    return answer.deliveryCompanies.map((company) => JsonMapper.deserialize(DeliveryCompany, company));
  }

  /** The couriers that deliver to the address, with their ways of payment. */
  static async getAvailableCompaniesByExpress(
    addressProvinceId?: string,
    addressCityId?: string,
    addressDistrictId?: string,
    scene = 0,
  ): Promise<DeliveryCompany[]> {
    const queryParameters = { ...region(addressProvinceId, addressCityId, addressDistrictId), scene };
    const path = "charge/rule/express/available-companies";
    const answer = await KIVApiNetwork.get<{ companies?: object[] }>(path, { queryParameters });
    // A reply without `companies` counts as no courier.
    return (answer.companies ?? []).map((company) => JsonMapper.deserialize(DeliveryCompany, company));
  }

  /** The cost of delivery to an address. */
  static getDeliveryRule(
    addressProvinceId?: string,
    addressCityId?: string,
    addressDistrictId?: string,
  ): Promise<DeliveryFeeRule | undefined> {
    // Without any id the request is still sent, with three empty texts.
    const queryParameters = region(addressProvinceId, addressCityId, addressDistrictId);
    return KIVApiNetwork.get<DeliveryFeeRule | undefined>("charge/rule/express/find-company", {
      queryParameters,
      clazz: DeliveryFeeRule,
    });
  }

  /**
   * Sends the whole address and tells by `isAvailable` whether the clinic delivers there; 0 means
   * that it doesn't.
   */
  static async deliveryScopeCheck(info: DeliveryInfo): Promise<{ isAvailable?: number } | undefined> {
    const answer = await KIVApiNetwork.post<{ isAvailable?: number } | undefined>("charge/delivery/checkscope", {
      body: info,
    });
    LogUtils.d(`检查配送地址是否在有效范围内 ${JSON.stringify(answer)}`);
    return answer;
  }

  /** The patient's saved addresses. */
  static async getDeliverList(params: DeliveryAddressQuery): Promise<DeliveryInfo[]> {
    // `clearUndefined` drops members without a value, in contrast to the regions, whose missing
    // ids are sent as empty texts.
    const options = { queryParameters: params, clearUndefined: true };
    const answer = await KIVApiNetwork.get<{ deliveryInfos?: object[] }>("charge/delivery/address", options);
    return (answer.deliveryInfos ?? []).map((info) => JsonMapper.deserialize(DeliveryInfo, info));
  }

  /** The rules that list who may change prices. */
  static async queryChargeBargainingRules(params: {
    businessKeys: BargainingBusinessKey[];
  }): Promise<ChargeBargainingRule[]> {
    const answer = await KIVApiNetwork.post<{ rows?: object[] } | undefined>(
      "charge/product-type-match/business-keys",
      { body: params },
    );
    // Covers both a missing reply and one without rows, so callers get an empty list in either
    // case.
    return (answer?.rows ?? []).map((row) => JsonMapper.deserialize(ChargeBargainingRule, row));
  }

  /**
   * The rows are returned as they arrive, without mapping to a class, so they have none of the
   * methods of a charge sheet record.
   */
  static async queryChargeSheetsByPatientOrderId(patientOrderId: string): Promise<Record<string, any>[]> {
    const path = `charge/patientorders/${patientOrderId}/charge-sheets`;
    return (await KIVApiNetwork.get<{ rows?: Record<string, any>[] } | undefined>(path))?.rows ?? [];
  }
}

/** Missing ids are sent as empty texts. */
const region = (province?: string | null, city?: string | null, district?: string | null) => ({
  addressProvinceId: province ?? "",
  addressDistrictId: district ?? "",
  addressCityId: city ?? "",
});
