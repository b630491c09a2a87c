import { Subject } from "rxjs";
import { LogUtils } from "./log";

export type DisposableLike = { dispose(): unknown } | { unsubscribe(): unknown };

/** Collects disposables and releases them when its owner ends: a component, a BLoC or a long-lived service. */
export interface DisposableBag {
  addDisposable(item: DisposableLike): void;
}

export class Disposable {
  isDisposed = false;

  dispose(): void {
    this.isDisposed = true;
  }

  addToDisposableBag(bag: DisposableBag): this {
    bag.addDisposable(this);
    return this;
  }
}

export class DisposableTracker implements DisposableBag {
  // created on first use, because a class that got these methods through applyMixins doesn't have this field
  _disposables?: DisposableLike[] | undefined;

  addDisposable(item: DisposableLike): void {
    this._disposables ??= [];
    this._disposables.push(item);
  }

  /** Releases the items, newest first, so that a subscription ends before the things it depends on. */
  closeDisposables(): void {
    const items = this._disposables;
    if (!items) return;
    this._disposables = undefined;
    for (const item of items.reverse()) {
      try {
        release(item);
      } catch (error) {
        // go on: one item that fails must not keep the others open
        LogUtils.e("DisposableTracker.closeDisposables error = ", error);
      }
    }
  }
}

function release(item: DisposableLike): void {
  if ("dispose" in item) item.dispose();
  else if ("unsubscribe" in item) item.unsubscribe();
  // An unsubscribed subject throws when a late reply still uses it. Reopened like this it has no listeners and does
  // nothing.
  if (item instanceof Subject) item.closed = false;
}

type AnyClass = abstract new (...args: never[]) => object;

/**
 * Copies the members of `bases` into a class that already extends another one. The class's own members win, then those
 * of later bases.
 */
export function applyMixins(derived: AnyClass, bases: AnyClass[], excluded: string[] = []): void {
  const kept = new Set<PropertyKey>([...Reflect.ownKeys(derived.prototype), ...excluded]);
  for (const base of bases) {
    for (const name of Reflect.ownKeys(base.prototype)) {
      if (kept.has(name)) continue;
      Object.defineProperty(derived.prototype, name, Object.getOwnPropertyDescriptor(base.prototype, name)!);
    }
  }
}
