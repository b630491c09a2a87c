import { Subject } from "rxjs";
import { LogUtils } from "./log";

export type DisposableLike = { dispose(): unknown } | { unsubscribe(): unknown };

/** Whoever owns disposables: components, BLoCs, long-lived services. */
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

/** Told of bags that fill and empty; tests find forgotten ones with it. */
export interface BagWatcher {
  added(bag: DisposableTracker): void;
  closed(bag: DisposableTracker): void;
}

let watcher: BagWatcher | undefined;

export function watchBags(newWatcher: BagWatcher | undefined): void {
  watcher = newWatcher;
}

export class DisposableTracker implements DisposableBag {
  // made on first use: a class that got these operations through applyMixins doesn't have the field
  _disposables?: DisposableLike[] | undefined;

  addDisposable(item: DisposableLike): void {
    this._disposables ??= [];
    this._disposables.push(item);
    watcher?.added(this);
  }

  /** Newest first, so that a subscription goes before what it depends on. */
  closeDisposables(): void {
    const items = this._disposables;
    if (!items) return;
    this._disposables = undefined;
    for (const item of items.reverse()) {
      try {
        release(item);
      } catch (error) {
        // the others must not stay open because of one
        LogUtils.e("DisposableTracker.closeDisposables error = ", error);
      }
    }
    watcher?.closed(this);
  }
}

function release(item: DisposableLike): void {
  if ("dispose" in item) item.dispose();
  else if ("unsubscribe" in item) item.unsubscribe();
  // An unsubscribed subject throws at whoever still uses it, and late replies do. Stopped but not closed, it is silent.
  if (item instanceof Subject) item.closed = false;
}

type AnyClass = abstract new (...args: never[]) => object;

/** Gives a class that already has a base the members of others. Its own members win, then those of later bases. */
export function applyMixins(derived: AnyClass, bases: AnyClass[], excluded: string[] = []): void {
  const kept = new Set<PropertyKey>([...Reflect.ownKeys(derived.prototype), ...excluded]);
  for (const base of bases) {
    for (const name of Reflect.ownKeys(base.prototype)) {
      if (kept.has(name)) continue;
      Object.defineProperty(derived.prototype, name, Object.getOwnPropertyDescriptor(base.prototype, name)!);
    }
  }
}
