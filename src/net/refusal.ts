import { causeOf } from "@/base-business/error-text";
import { KIVApiError, KIVNetworkError } from "@/net/api-errors";

/** Whether the service has declined a request. Any other failure leaves open what became of it. */
export function isRefused(error: unknown): boolean {
  const cause = causeOf(error);
  return cause instanceof KIVApiError && cause.code < 500;
}

/** Neither a write nor the question what became of it was answered. */
export const unknownOutcome = (error: unknown): KIVNetworkError =>
  new KIVNetworkError("网络异常，暂时无法确认是否已提交，再次提交前会先核对", error, "", "");

/** A write that may have arrived although its answer was lost: `lookUp` answers its result if it has. */
export async function delivered<T>(write: () => Promise<T>, lookUp: () => Promise<T | undefined>): Promise<T> {
  try {
    return await write();
  } catch (error) {
    if (isRefused(error)) throw error;
    const result = await lookUp().catch((failure) => {
      throw unknownOutcome(failure);
    });
    if (result === undefined) throw error;
    return result;
  }
}

/**
 * Brings a record into another state; `lookUp` answers the record if it is there. The service may object because an earlier
 * try has done so, whose answer was lost.
 */
export function reached<T>(write: () => Promise<T>, lookUp: () => Promise<T | undefined>): Promise<T> {
  const writeOrFind = () =>
    write().catch(async (error) => {
      const earlier = isRefused(error) ? await lookUp().catchIgnore() : undefined;
      if (earlier === undefined) throw error;
      return earlier;
    });
  return delivered(writeOrFind, lookUp);
}
