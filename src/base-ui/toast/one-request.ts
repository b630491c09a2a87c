import { LoadingDialog } from "./loading-dialog";

/** A quick answer needs no dialog. */
const patience = 300;

/** Runs one slow step at a time: taps that come while it runs do nothing. */
export class OneRequest {
  private running = false;

  get isRunning(): boolean {
    return this.running;
  }

  /** Answers what the step answers; nothing when another one is under way. */
  async run<T>(message: string, step: () => Promise<T>): Promise<T | undefined> {
    if (this.running) return undefined;
    this.running = true;
    const loading = new LoadingDialog(message);
    loading.show(patience);
    try {
      return await step();
    } finally {
      this.running = false;
      await loading.hide();
    }
  }

  /** For a step that answers nothing worth reading: whether it was done. */
  async complete(message: string, step: () => Promise<unknown>): Promise<boolean> {
    return (await this.run(message, () => step().then(() => true))) ?? false;
  }
}
