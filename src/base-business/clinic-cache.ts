import type { KivMap } from "@/base-ui/utils/collections";
import { chainScopeMemoryCache, clinicScopeMemoryCache } from "@/common-base-module/memory-cache";
import { session } from "./session";

/**
 * Answers a function that tells later whether clinic and employee are still the same. Check it before storing a reply.
 */
export function clinicMark(): () => boolean {
  const { stay } = session;
  return () => stay === session.stay;
}

/**
 * Keeps a reply until the clinic changes or the employee signs out. A reply that arrives after that goes to its caller,
 * but isn't kept. All callers share the kept record: copy it before changing it.
 */
export function keptForClinic<T>(key: string, useCache: boolean, request: () => Promise<T>): Promise<T> {
  return keptIn(clinicScopeMemoryCache, key, useCache, request);
}

/**
 * Like `keptForClinic`, for data that all clinics of the chain share: it is kept when the user switches between them.
 */
export function keptForChain<T>(key: string, useCache: boolean, request: () => Promise<T>): Promise<T> {
  return keptIn(chainScopeMemoryCache, key, useCache, request);
}

async function keptIn<T>(
  cache: KivMap<unknown, any>,
  key: string,
  useCache: boolean,
  request: () => Promise<T>,
): Promise<T> {
  const kept = useCache ? cache.get(key) : undefined;
  if (kept !== undefined) return kept;
  const isSameClinic = clinicMark();
  const answer = await request();
  if (isSameClinic()) cache.set(key, answer);
  return answer;
}
