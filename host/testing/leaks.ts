import { afterEach, beforeEach } from "vitest";
import { type DisposableTracker, watchBags } from "@/common-base-module/disposable";

/**
 * Call it first in a suite: a test then fails when something that it made (a BLoC, a component, a service) still owns
 * disposables at its end. The failure shows where the forgotten owner got its first one.
 */
export function failOnLeaks(): void {
  const open = new Map<DisposableTracker, Error>();

  beforeEach(() => {
    watchBags({
      added: (bag) => {
        if (!open.has(bag)) open.set(bag, new Error("Its disposables were never closed"));
      },
      closed: (bag) => open.delete(bag),
    });
  });

  afterEach(() => {
    watchBags(undefined);
    const leaks = [...open.values()];
    open.clear();
    if (leaks.length > 0) throw new AggregateError(leaks, `${leaks.length} left open:\n${leaks[0]!.stack}`);
  });
}
