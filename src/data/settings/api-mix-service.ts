import type { RecordClass } from "@/common-base-module/json-mapper";
import { KIVApiNetwork } from "@/net/kiv-api-network";

export type PropertyScope = "clinic" | "chain" | "cli_emp" | "global";

/**
 * The settings that the service keeps: a tree of values for each clinic, chain and employee, and one for all. A key
 * leads down the tree ("clinicBasic.outpatient"); an empty id means the clinic, chain or employee that asks.
 */
export class ApiMixService {
  /** Answers the value's parent: the value stands under the key's last name. */
  static getProperty<T = any>(
    scope: PropertyScope,
    scopeId: string,
    key: string,
    clazz?: RecordClass<T>,
  ): Promise<T | undefined> {
    return KIVApiNetwork.get<T | undefined>("property", { queryParameters: { scope, scopeId, key }, clazz });
  }

  /** Answers the value itself. */
  static getPropertyV3<T = any>(
    scope: PropertyScope,
    scopeId: string,
    key: string,
    clazz?: RecordClass<T>,
  ): Promise<T | undefined> {
    return KIVApiNetwork.get<T | undefined>("property/v3", { queryParameters: { scope, scopeId, key }, clazz });
  }
}
