import { KivMap } from "@/base-ui/utils/collections";

/** for the whole run */
export const memoryCache = new KivMap<unknown, any>();

/** What belongs to the current clinic, and to its chain. The user center empties each when it changes. */
export const clinicScopeMemoryCache = new KivMap<unknown, any>();
export const chainScopeMemoryCache = new KivMap<unknown, any>();
