import { JsonMapper } from "@/common-base-module/json-mapper";

// Payments that the clinic makes in another app on the same device. The service provides the parameters, and the host
// passes them to the app.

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
  /** the signed order */
  body?: string;
}

export enum AliPayResultStatus {
  success = 9000,
  /** the result isn't known yet; the service will get it */
  waitingProcess = 8000,
}

/** Converts the parameters to the record for the right app. */
export function toPayParams(
  json: object | null | undefined,
): AliPayThirdPartyPayParam | WXThirdPartyPayParam | undefined {
  const { body = null } = (json ?? {}) as { body?: unknown };
  return JsonMapper.deserialize<AliPayThirdPartyPayParam | WXThirdPartyPayParam>(
    body === null ? WXThirdPartyPayParam : AliPayThirdPartyPayParam,
    json,
  );
}
