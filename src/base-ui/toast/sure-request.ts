import { isRefused, unknownOutcome } from "@/net/refusal";
import { OneRequest } from "./one-request";

/** For a write that must happen only once, however often the user repeats it after a lost reply. */
export class SureRequest extends OneRequest {
  /** whether a request was sent whose outcome is unknown */
  private isOpen = false;
  /** finds the new record that was sent last, even if the user has changed it since */
  private findMade: (() => Promise<object | undefined>) | undefined;

  /** Whether an earlier try may have arrived. What the service then objects to may be that try's own result. */
  get isUnsure(): boolean {
    return this.isOpen;
  }

  /**
   * `lookUp` reads the result of an earlier try, or undefined if the service has none. Answers the result of the try
   * that arrived; undefined if another step is still running.
   */
  once<T extends {}>(
    message: string,
    write: () => Promise<T | undefined>,
    lookUp: () => Promise<T | undefined>,
  ): Promise<T | undefined> {
    return this.run(message, async () => {
      const earlier = this.isOpen ? await this.find(lookUp) : undefined;
      if (earlier) return earlier;
      try {
        const result = await write();
        this.isOpen = false;
        // the write has succeeded even if the answer lacks the record
        return result ?? (await lookUp().catchIgnore());
      } catch (error) {
        const isAnswered = isRefused(error);
        // the service may refuse because an earlier try has arrived after all
        if (isAnswered && !this.isOpen) throw error;
        this.isOpen = true;
        const late = await this.find(lookUp);
        if (late) return late;
        this.isOpen = !isAnswered;
        throw error;
      }
    });
  }

  /** Like `once`, for a new record. `findAlike` reads all that look like it: the one that wasn't there before is it. */
  makeOnce<T extends { id?: string }>(
    message: string,
    write: () => Promise<T | undefined>,
    findAlike: () => Promise<readonly T[]>,
  ): Promise<T | undefined> {
    if (!this.isOpen) this.findMade = undefined;
    const make = async () => {
      const earlier = new Set((await findAlike()).map(({ id }) => id));
      this.findMade = async () => (await findAlike()).find(({ id }) => !earlier.has(id));
      return write();
    };
    const lookUp = async () => (await this.findMade?.()) as T | undefined;
    return this.once(message, make, lookUp);
  }

  private async find<T>(lookUp: () => Promise<T | undefined>): Promise<T | undefined> {
    const found = await lookUp().catch((error) => {
      throw unknownOutcome(error);
    });
    if (found) this.isOpen = false;
    return found;
  }
}
