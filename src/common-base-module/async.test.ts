/*
 * Checks the queue, the stream made from a generator, and the promise helpers. `Completer` serves
 * as a gate that the tests open by hand, so the order of steps doesn't depend on timing. The
 * failures are deliberate: each helper must turn them into what its callers expect.
 */
import { firstValueFrom, toArray } from "rxjs";
import { expect, test } from "vitest";
import "./extensions";
import { Completer, fromAsyncIterableIgnoreError, TaskQueue } from "./async";
import { KIVError } from "./errors";

test("a queue runs one task at a time, in order, past failures; a disposed one starts no more", async () => {
  const steps: string[] = [];
  const queue = new TaskQueue();
  const first = new Completer();
  const done = new Completer();
  queue.schedule(async () => {
    steps.push("first");
    // Holds the queue here until the test rejects the promise, which also makes this first task
    // fail.
    await first.promise;
  });
  queue.schedule(() => {
    steps.push("second");
    throw new Error("broken");
  });
  queue.schedule(() => {
    steps.push("third");
    // Disposing empties the waiting list while this task still runs, so the fourth task is
    // dropped.
    queue.dispose();
    done.resolve();
  });
  queue.schedule(() => steps.push("never"));
  // Gives the queue a turn in which it could wrongly start the second task.
  await Promise.resolve();
  expect(steps).toEqual(["first"]);
  first.reject(new Error("refused"));
  await done.promise;
  // Lets pending microtasks finish. Without this wait, a fourth task that started too late would
  // go unnoticed.
  await new Promise((resolve) => setTimeout(resolve));
  expect(steps).toEqual(["first", "second", "third"]);
});

test("a failing generator ends its stream with the failure as a value", async () => {
  const cause = new Error("offline");
  async function* load() {
    yield 1;
    throw cause;
  }
  const values = await firstValueFrom(fromAsyncIterableIgnoreError(load()).pipe(toArray()));
  expect(values).toEqual([1, new KIVError(cause)]);
  // The wrapper must hold the very same error object, not just one with an equal message.
  expect((values[1] as KIVError).detailError).toBe(cause);
});

test("a generator finishes its work after its listener has left", async () => {
  const finished = new Completer<string>();
  async function* save() {
    yield "saving";
    await Promise.resolve();
    yield "almost";
    finished.resolve("saved");
  }
  const seen: unknown[] = [];
  const subscription = fromAsyncIterableIgnoreError(save()).subscribe((value) => {
    seen.push(value);
    // Leaves at the first value. The generator still runs to its end, but "almost" reaches nobody.
    subscription.unsubscribe();
  });
  expect(await finished.promise).toBe("saved");
  expect(seen).toEqual(["saving"]);
});

test("promises: a failure can be ignored or passed into a stream", async () => {
  const failing = () => Promise.reject(new Error("offline"));
  expect(await failing().catchIgnore()).toBeUndefined();
  expect(await Promise.resolve(5).catchIgnore()).toBe(5);
  await expect(firstValueFrom(failing().toObservable())).rejects.toThrow("offline");
});
