import { isRefused, unknownOutcome } from "@/net/refusal";
import { OneRequest } from "./one-request";

/** For a write that must happen once, however often a lost reply makes somebody try it. */
export class SureRequest extends OneRequest {
  /** a request went out, and nobody knows whether it arrived */
  private isOpen = false;

  /** An earlier try may have arrived: what seems to be in its way may be its own result. */
  get isUnsure(): boolean {
    return this.isOpen;
  }

  /**
   * `lookUp` reads what became of an earlier try: its result, or nothing when the service doesn't have it. Answers the
   * result of whichever try arrived; nothing when another step is under way.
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
        // an answer without the record is a success, too
        return result ?? (await lookUp().catchIgnore());
      } catch (error) {
        const isAnswered = isRefused(error);
        // an earlier try that arrived late may be the reason of a refusal
        if (isAnswered && !this.isOpen) throw error;
        this.isOpen = true;
        const late = await this.find(lookUp);
        if (late) return late;
        this.isOpen = !isAnswered;
        throw error;
      }
    });
  }

  private async find<T>(lookUp: () => Promise<T | undefined>): Promise<T | undefined> {
    const found = await lookUp().catch((error) => {
      throw unknownOutcome(error);
    });
    if (found) this.isOpen = false;
    return found;
  }
}
