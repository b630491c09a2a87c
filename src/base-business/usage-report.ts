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

/** The names of module, page and event under which reports are sorted. */
export const StatisticalPointKeyConstants = {
  Inventory_TabPage: "Inventory_TabPage",
  Inventory_tabPage_medicine: "Inventory_tabPage_medicine",
} as const;

/** Sends a usage event. Callers needn't wait for it; failures are ignored. */
export async function reportPointApi({ key, business = "", extendData, value }: UsageEvent): Promise<unknown> {
  if (!key || !environment.mallHostname) return undefined;
  return KIVApiNetwork.post(`https://${environment.mallHostname}/api/report`, {
    body: { business, key, time: Date.now(), extendData, value },
    clearUndefined: true,
  }).catch(ignore);
}

/** Decorator: reports the event each time the method is called. */
export const runFuncStatPoint =
  (event: UsageEvent) =>
  <M extends (...args: any[]) => unknown>(_prototype: object, _name: string, method: TypedPropertyDescriptor<M>) => {
    const run = method.value!;
    method.value = function (this: unknown, ...args: any[]) {
      void reportPointApi(event);
      return run.apply(this, args);
    } as M;
  };
