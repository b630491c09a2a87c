import { LoadingDialog } from "./loading-dialog";

/** Milliseconds before the loading dialog shows; faster answers need none. */
const patience = 300;

const underWay = new Set<Promise<unknown>>();

/** Resolves when the steps that run now have ended, on whatever page. Rejects if one fails. */
export const stepsEnd = (): Promise<unknown> => Promise.all(underWay);

/** Runs one slow step at a time. Taps while it runs are ignored. */
export class OneRequest {
  private running = false;
  /** Whether the user has waited for the last step to end. If he has gone on to something else, he wants nothing opened. */
  isAwaited = true;

  /**
   * `page`: what the steps belong to. Once it is gone, they go on unseen. `mustWait`: the user can do nothing else
   * meanwhile.
   */
  constructor(
    private readonly page?: { readonly isDisposed: boolean },
    private readonly mustWait = false,
  ) {}

  get isRunning(): boolean {
    return this.running;
  }

  /** Answers the step's result; undefined if another step is still running. */
  async run<T>(message: string, step: () => Promise<T>): Promise<T | undefined> {
    if (this.running) return undefined;
    const running = this.carryOut(message, step);
    underWay.add(running);
    return running.finally(() => underWay.delete(running));
  }

  private async carryOut<T>(message: string, step: () => Promise<T>): Promise<T> {
    this.running = true;
    const loading = new LoadingDialog(message, this.mustWait);
    if (!this.page?.isDisposed) loading.show(this.mustWait ? 0 : patience);
    try {
      return await step();
    } finally {
      this.running = false;
      this.isAwaited = !this.page?.isDisposed && !loading.isLeft;
      await loading.hide();
    }
  }

  /**
   * Like `run`, for what a page or dialog needs before it opens: if the user waits no longer, it answers undefined, even
   * after a failure.
   */
  async load<T>(message: string, step: () => Promise<T>): Promise<T | undefined> {
    try {
      const loaded = await this.run(message, step);
      return this.isAwaited ? loaded : undefined;
    } catch (error) {
      if (this.isAwaited) throw error;
      return undefined;
    }
  }

  /** Like `run`, for a step without a result: answers whether it was carried out. */
  async complete(message: string, step: () => Promise<unknown>): Promise<boolean> {
    return (await this.run(message, () => step().then(() => true))) ?? false;
  }
}
