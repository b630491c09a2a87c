import { ignore } from "@/common-base-module/async";
import { KIVApiNetwork } from "@/net/kiv-api-network";
import { environment } from "./environment";

/** Names a function of the client that was used. */
export interface UsageEvent {
  key: string;
  business?: string | undefined;
  extendData?: unknown;
  value?: unknown;
}

/** Nobody has to wait for it, and nobody hears of a failure. */
export async function reportPointApi({ key, business = "", extendData, value }: UsageEvent): Promise<unknown> {
  if (!key || !environment.mallHostname) return undefined;
  return KIVApiNetwork.post(`https://${environment.mallHostname}/api/report`, {
    body: { business, key, time: Date.now(), extendData, value },
    clearUndefined: true,
  }).catch(ignore);
}
