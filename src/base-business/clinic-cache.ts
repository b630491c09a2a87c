import type { KivMap } from "@/base-ui/utils/collections";
import { chainScopeMemoryCache, clinicScopeMemoryCache } from "@/common-base-module/memory-cache";
import { session } from "./session";

/** Tells later whether clinic and employee are still those of now. For whoever stores what a request answers. */
export function clinicMark(): () => boolean {
  const { stay } = session;
  return () => stay === session.stay;
}

/**
 * A reply that is kept until the clinic changes or the employee signs out. An answer that arrives later than that goes
 * to its caller only. Callers share what is kept, so they copy it before they change it.
 */
export function keptForClinic<T>(key: string, useCache: boolean, request: () => Promise<T>): Promise<T> {
  return keptIn(clinicScopeMemoryCache, key, useCache, request);
}

/** The same for what all clinics of the chain share: it outlives a switch between them. */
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
