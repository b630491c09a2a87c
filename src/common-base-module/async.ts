import { from, Observable, timer } from "rxjs";
import { Disposable } from "./disposable";
import { KIVError } from "./errors";
import { LogUtils } from "./log";

export class Completer<T = void> {
  readonly promise: Promise<T>;
  finish = false;
  private settle!: (value: T | PromiseLike<T>) => void;
  private fail!: (reason: unknown) => void;

  constructor() {
    this.promise = new Promise((resolve, reject) => {
      this.settle = resolve;
      this.fail = reject;
    });
  }

  resolve(value: T | PromiseLike<T>): void {
    this.finish = true;
    this.settle(value);
  }

  reject(reason: unknown): void {
    this.finish = true;
    this.fail(reason);
  }
}

/**
 * Runs tasks one after another. The first task of an idle queue starts before `schedule` returns; a disposed queue
 * starts no more tasks.
 */
export class TaskQueue extends Disposable {
  private readonly waiting: (() => unknown)[] = [];
  private running = false;

  schedule(task: () => unknown): void {
    this.waiting.push(task);
    if (!this.running) void this.run();
  }

  override dispose(): void {
    super.dispose();
    this.waiting.length = 0;
  }

  private async run(): Promise<void> {
    this.running = true;
    while (this.waiting.length > 0 && !this.isDisposed) {
      const task = this.waiting.shift()!;
      try {
        await task();
      } catch (error) {
        LogUtils.e("TaskQueue.run error = ", error);
      }
    }
    this.running = false;
  }
}

export function fromPromise<T>(promise: PromiseLike<T>): Observable<T> {
  return from(promise);
}

/** A failure arrives as a `KIVError` value, so that the stream never ends with an error. */
export function fromAsyncIterableIgnoreError<T>(generator: AsyncIterable<T>): Observable<T | KIVError> {
  return new Observable((subscriber) => {
    const pull = async () => {
      try {
        // run the generator to its end even when nobody listens any more, so that its work isn't left half done
        for await (const value of generator) subscriber.next(value);
      } catch (error) {
        subscriber.next(new KIVError(error));
      }
      subscriber.complete();
    };
    void pull();
  });
}

/** Emits once. Subscribe to run something later, or wait with `await firstValueFrom(delayed(300))`. */
export function delayed(milliseconds: number): Observable<0> {
  return timer(milliseconds);
}

/** Marks values that a function receives and doesn't use. */
export function ignore(..._values: unknown[]): void {}
