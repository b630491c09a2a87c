import { errorSummary } from "@/base-business/error-text";
import { showConfirmDialog } from "@/base-ui/dialog/confirm-dialog";
import type { SureRequest } from "@/base-ui/toast/sure-request";

/** Requests of a page. If one fails, they tell the user why and answer undefined. */
export class ToldSteps {
  constructor(private readonly slowStep: SureRequest) {}

  run<T>(message: string, call: () => Promise<T>, failure?: string): Promise<T | undefined> {
    return told(() => this.slowStep.run(message, call), failure);
  }

  /**
   * The same for a request that must not be sent twice. `lookUp` finds out what became of an earlier try whose reply
   * was lost.
   */
  once<T extends {}>(
    message: string,
    write: () => Promise<T | undefined>,
    lookUp: () => Promise<T | undefined>,
    failure?: string,
  ): Promise<T | undefined> {
    return told(() => this.slowStep.once(message, write, lookUp), failure);
  }

  /** The same for a request without an answer. Answers whether it worked. */
  async complete(message: string, call: () => Promise<unknown>, failure?: string): Promise<boolean> {
    return (await this.run(message, () => call().then(() => true), failure)) ?? false;
  }
}

async function told<T>(step: () => Promise<T>, failure = "操作失败"): Promise<T | undefined> {
  try {
    return await step();
  } catch (error) {
    await showConfirmDialog("", `${failure}：${errorSummary(error)}`);
    return undefined;
  }
}
