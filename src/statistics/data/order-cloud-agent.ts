import { KIVApiNetwork } from "@/net/kiv-api-network";
import { EcAuthBindListRsp } from "./ec-auth-bind";

export class OrderCloudAgent {
  /** The clinic's shops on outside platforms. */
  static getEcAuthBindList(type: number): Promise<EcAuthBindListRsp | undefined> {
    return KIVApiNetwork.get("order-cloud/ec-auth-bind/list", { queryParameters: { type }, clazz: EcAuthBindListRsp });
  }
}
