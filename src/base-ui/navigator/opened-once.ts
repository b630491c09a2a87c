import { first } from "rxjs";
import { KIVNavigator } from "./kiv-navigator";

/**
 * For pages whose modules load with their first use: while one still loads, another tap doesn't open it a second time.
 * The one below would bring back what it was opened with.
 */
export function openedOnce<Pages extends Record<string, (...args: any[]) => Promise<any>>>(pages: Pages): Pages {
  const loading = new Set<string>();
  const guarded = Object.entries(pages).map(([name, open]) => {
    const openUnlessLoading = async (...args: unknown[]) => {
      if (loading.has(name)) return undefined;
      loading.add(name);
      const opened = KIVNavigator.routesObserver.pipe(first()).subscribe(() => loading.delete(name));
      try {
        return await open(...args);
      } finally {
        opened.unsubscribe();
        loading.delete(name);
      }
    };
    return [name, openUnlessLoading];
  });
  return Object.fromEntries(guarded);
}
