import { JsonMapper } from "@/common-base-module/json-mapper";

// Payments that the clinic makes in another application on the same device. The service issues the parameters, the host
// hands them over.

export class WXThirdPartyPayParam {
  appId?: string;
  partnerId?: string;
  prepayId?: string;
  package?: string;
  nonceStr?: string;
  timestamp?: string;
  sign?: string;
}

export class AliPayThirdPartyPayParam {
  /** the whole order, signed */
  body?: string;
}

export enum AliPayResultStatus {
  success = 9000,
  /** not known yet: the service learns of it */
  waitingProcess = 8000,
}

/** Tells the two kinds apart. */
export function toPayParams(
  json: object | null | undefined,
): AliPayThirdPartyPayParam | WXThirdPartyPayParam | undefined {
  const { body = null } = (json ?? {}) as { body?: unknown };
  return JsonMapper.deserialize<AliPayThirdPartyPayParam | WXThirdPartyPayParam>(
    body === null ? WXThirdPartyPayParam : AliPayThirdPartyPayParam,
    json,
  );
}
