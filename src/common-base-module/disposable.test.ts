/*
 * Checks how a bag releases what it holds and how `applyMixins` copies members. The bag tests
 * record each release in an array, so order and repetition both show. The last test joins the two
 * parts: a class that got the bag's methods by mixin has to work as a bag.
 */
import { BehaviorSubject, Subscription } from "rxjs";
import { expect, test } from "vitest";
import "./extensions";
import { applyMixins, Disposable, DisposableTracker } from "./disposable";

test("a bag releases its items newest first, one that fails included, and can be filled again", () => {
  const released: string[] = [];
  const item = (name: string) => ({ dispose: () => released.push(name) });
  const bag = new DisposableTracker();
  // Closing a bag that never held anything must do nothing.
  bag.closeDisposables();

  bag.addDisposable(item("A"));
  bag.addDisposable({
    dispose() {
      throw new Error("broken");
    },
  });
  new Subscription(() => released.push("B")).addToDisposableBag(bag);
  bag.closeDisposables();
  // The broken item lies between the two, so "A" shows that the release went on after the error.
  expect(released).toEqual(["B", "A"]);

  bag.addDisposable(item("C"));
  bag.closeDisposables();
  // A second close finds the bag empty, so "C" is released once.
  bag.closeDisposables();
  expect(released).toEqual(["B", "A", "C"]);
});

test("a released subject reaches nobody and bears late use", () => {
  const bag = new DisposableTracker();
  const subject = new BehaviorSubject(1);
  const seen: number[] = [];
  // The -1 would reveal a completion. Releasing ends the subject without one.
  subject.subscribe({ next: (value) => seen.push(value), complete: () => seen.push(-1) });
  bag.addDisposable(subject);
  bag.closeDisposables();
  // Would throw on a subject that is merely unsubscribed, as would reading `value` below;
  // `release` reopens it.
  subject.next(2);
  expect(seen).toEqual([1]);
  expect(subject.value).toBe(2);
});

test("mixins bring methods and accessors, never over the class's own members", () => {
  class First {
    name() {
      return "first";
    }
    get size() {
      return 1;
    }
    left() {}
  }
  class Second {
    name() {
      return "second";
    }
    own() {
      return "second";
    }
  }
  class Mixed extends Disposable {
    own() {
      return "own";
    }
  }
  applyMixins(Mixed, [First, Second], ["left"]);
  const mixed = new Mixed() as any;
  // `name` comes from the later base, `own` from the class itself, and `left` was excluded.
  expect([mixed.name(), mixed.size, mixed.own(), mixed.left]).toEqual(["second", 1, "own", undefined]);
  expect(mixed).toBeInstanceOf(Disposable);

  // Has no `_disposables` field, since only prototype members are copied; the first
  // `addDisposable` creates it.
  class Owner {}
  applyMixins(Owner, [DisposableTracker]);
  const owner = new Owner() as Owner & DisposableTracker;
  const item = new Disposable().addToDisposableBag(owner);
  owner.closeDisposables();
  expect(item.isDisposed).toBe(true);
});
