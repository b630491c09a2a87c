import { type Observable, Subscription } from "rxjs";
import { fromPromise } from "./async";
import { formatDateTokens } from "./date-format";
import type { DisposableBag } from "./disposable";

declare global {
  interface Date {
    /** Formats by a pattern such as "yyyy-MM-dd HH:mm:ss". */
    format(pattern: string): string;
  }
  interface Promise<T> {
    /** Resolves to undefined when the promise fails. Use it for loads whose failure must not disturb the caller. */
    catchIgnore(): Promise<T | undefined>;
    toObservable(): Observable<T>;
  }
}

declare module "rxjs/internal/Subscription" {
  interface Subscription {
    /** The subscription ends with the bag's owner. */
    addToDisposableBag(bag: DisposableBag): this;
  }
}

// not enumerable, so that `for … in` loops don't find them
function extend(prototype: object, name: string, value: (this: any, ...args: any[]) => unknown): void {
  Object.defineProperty(prototype, name, { value, configurable: true, writable: true });
}

extend(Date.prototype, "format", function (this: Date, pattern: string) {
  return formatDateTokens(this, pattern);
});

extend(Promise.prototype, "catchIgnore", function (this: Promise<unknown>) {
  return this.catch(() => undefined);
});

extend(Promise.prototype, "toObservable", function (this: Promise<unknown>) {
  return fromPromise(this);
});

extend(Subscription.prototype, "addToDisposableBag", function (this: Subscription, bag: DisposableBag) {
  bag.addDisposable(this);
  return this;
});
