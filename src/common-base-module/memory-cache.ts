import { KivMap } from "@/base-ui/utils/collections";

/** for the whole run */
export const memoryCache = new KivMap<unknown, any>();

/** What belongs to the current clinic or chain. The user center empties both whenever either changes. */
export const clinicScopeMemoryCache = new KivMap<unknown, any>();
export const chainScopeMemoryCache = new KivMap<unknown, any>();
