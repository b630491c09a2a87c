import { JsonProperty, type RecordClass } from "@/common-base-module/json-mapper";
import { KIVApiNetwork } from "@/net/kiv-api-network";
import { isOn } from "./switches";

export type PropertyScope = "clinic" | "chain" | "cli_emp" | "global";

/**
 * Reads and changes settings stored by the service. Settings form a tree for each clinic, chain and employee, and one
 * for everybody. A key is a path in that tree ("clinicBasic.outpatient"). An empty id means the current clinic, chain
 * or employee.
 */
export class ApiMixService {
  /** Answers the parent of the value: the value is its member with the last name of the key. */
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

  /** Answers the value as stored after the change. */
  static updateProper<T = any>(
    scope: PropertyScope,
    scopeId: string,
    key: string,
    value: unknown,
    clazz?: RecordClass<T>,
  ): Promise<T | undefined> {
    const options = { queryParameters: { scope, scopeId, key }, body: value, clazz };
    return KIVApiNetwork.put<T | undefined>("property", options);
  }

  static getQuorinConfig(): Promise<QuorinConfig | undefined> {
    return KIVApiNetwork.get<QuorinConfig | undefined>("property/quorin-config", { clazz: QuorinConfig });
  }

  static getWeChatPayConfig(): Promise<WeChatPlayConfig | undefined> {
    return KIVApiNetwork.get<WeChatPlayConfig | undefined>("property/wechat-pay-config", { clazz: WeChatPlayConfig });
  }
}

/** Functions of the patients' online service. */
export class QuorinEnables {
  qrcode?: number;
  report?: number;
  myquorin?: number;
}

/** The clinic's online service for patients. */
export class QuorinConfig {
  isOpened?: number;
  @JsonProperty({ type: QuorinEnables })
  enables?: QuorinEnables;

  get isQuorinOpen(): boolean {
    return isOn(this.isOpened);
  }
}

/** The clinic's merchant account for WeChat payments. */
export class WeChatPlayConfig {
  clinicId?: string;
  chainId?: string;
  weChatPaySwitch?: number;
  /** payments in web pages inside the chat app */
  jsapiPayStatus?: number;
  microPayStatus?: number;
  platformRefundStatus?: number;
  apiRefundStatus?: number;
  merchantShortName?: string;
  clinicAddress?: string;
  contactEmail?: string;
  depositBank?: string;
  bankCard?: string;
  rate?: number;
  type?: number;

  get weChatPayEnable(): boolean {
    return this.weChatPaySwitch === 2 && this.jsapiPayStatus === 2;
  }
}
