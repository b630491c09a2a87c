import { afterEach, beforeEach } from "vitest";
import { DisposableTracker } from "@/common-base-module/disposable";

const { addDisposable, closeDisposables } = DisposableTracker.prototype;

/**
 * Makes tests fail if something they created (a BLoC, a component, a service) wasn't disposed. Call it at the beginning
 * of a suite. The error shows where the owner got its first disposable.
 */
export function failOnLeaks(): void {
  const open = new Map<DisposableTracker, Error>();

  beforeEach(() => {
    DisposableTracker.prototype.addDisposable = function (item) {
      if (!open.has(this)) open.set(this, new Error("Its disposables were never closed"));
      addDisposable.call(this, item);
    };
    DisposableTracker.prototype.closeDisposables = function () {
      closeDisposables.call(this);
      open.delete(this);
    };
  });

  afterEach(() => {
    Object.assign(DisposableTracker.prototype, { addDisposable, closeDisposables });
    const leaks = [...open.values()];
    open.clear();
    if (leaks.length > 0) throw new AggregateError(leaks, `${leaks.length} left open:\n${leaks[0]!.stack}`);
  });
}
