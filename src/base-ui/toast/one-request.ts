import { BehaviorSubject, debounceTime, filter, firstValueFrom, race } from "rxjs";
import { delayed } from "@/common-base-module/async";
import { LoadingDialog } from "./loading-dialog";

/** Milliseconds before the loading dialog shows; faster answers need none. */
const patience = 300;
const longestWait = 5000;

/** Runs one slow step at a time. Taps while it runs are ignored. */
export class OneRequest {
  /** how many steps run on all pages */
  private static readonly steps = new BehaviorSubject(0);

  /**
   * Resolves when no page is busy, and the one that was has had time to close. It doesn't wait for ever, since a step may
   * wait for the user himself.
   */
  static async allDone(): Promise<void> {
    if (OneRequest.steps.value === 0) return;
    const done = OneRequest.steps.pipe(
      debounceTime(0),
      filter((count) => count === 0),
    );
    await firstValueFrom(race(done, delayed(longestWait)));
  }

  private running = false;
  /** Whether the user has waited for the last step to end. He can close the loading dialog, and then wants nothing opened. */
  isAwaited = true;

  get isRunning(): boolean {
    return this.running;
  }

  /** Answers the step's result; undefined if another step is still running. */
  async run<T>(message: string, step: () => Promise<T>): Promise<T | undefined> {
    if (this.running) return undefined;
    this.running = true;
    OneRequest.steps.next(OneRequest.steps.value + 1);
    const loading = new LoadingDialog(message);
    loading.show(patience);
    try {
      return await step();
    } finally {
      this.running = false;
      this.isAwaited = !loading.isClosed;
      try {
        await loading.hide();
      } finally {
        OneRequest.steps.next(OneRequest.steps.value - 1);
      }
    }
  }

  /** Like `run`, for what a page or dialog needs before it opens: also answers undefined if the user waits no longer. */
  async load<T>(message: string, step: () => Promise<T>): Promise<T | undefined> {
    const loaded = await this.run(message, step);
    return this.isAwaited ? loaded : undefined;
  }

  /** Like `run`, for a step without a result: answers whether it was carried out. */
  async complete(message: string, step: () => Promise<unknown>): Promise<boolean> {
    return (await this.run(message, () => step().then(() => true))) ?? false;
  }
}
