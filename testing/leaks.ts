import { afterEach, beforeEach } from "vitest";
import { type DisposableTracker, watchBags } from "@/common-base-module/disposable";

/**
 * Makes tests fail if something they created (a BLoC, a component, a service) wasn't disposed. Call it at the beginning
 * of a suite. The error shows where the owner got its first disposable.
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
