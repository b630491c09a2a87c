import { KivMap } from "@/base-ui/utils/collections";

/** Values kept until the client is closed. */
export const memoryCache = new KivMap<unknown, any>();

/**
 * Values that belong to the current clinic, and to its chain. The user center empties each cache when its clinic or
 * chain changes.
 */
export const clinicScopeMemoryCache = new KivMap<unknown, any>();
export const chainScopeMemoryCache = new KivMap<unknown, any>();
