import { causeOf } from "@/base-business/error-text";
import { KIVApiError, KIVNetworkError } from "@/net/api-errors";

/** Whether the service has refused a request. After any other failure it may have been carried out. */
export function isRefused(error: unknown): boolean {
  const cause = causeOf(error);
  return cause instanceof KIVApiError && cause.code < 500;
}

/** Whether the service doesn't have the record any more. */
export function isGone(error: unknown): boolean {
  const cause = causeOf(error);
  return cause instanceof KIVApiError && cause.code === 404;
}

/** For looking a record up: one that is gone is undefined. */
export function unlessGone(error: unknown): undefined {
  if (!isGone(error)) throw error;
}

/** The error when neither the write nor the look-up afterwards was answered. */
export const unknownOutcome = (error: unknown): KIVNetworkError =>
  new KIVNetworkError("网络异常，暂时无法确认是否已提交，再次提交前会先核对", error, "", "");

/**
 * Sends a write. If its answer is lost, `lookUp` finds out whether it was carried out, and answers its result if so.
 */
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
 * Changes a record's state; `lookUp` answers the record if it has the new state. The service may refuse because an
 * earlier try, whose answer was lost, has already changed it.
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

/**
 * Deletes a record that `read` reads. It counts as deleted once it is gone, also if only the answer was lost or somebody
 * else was faster.
 */
export const removed = (remove: () => Promise<unknown>, read: () => Promise<unknown>): Promise<true> =>
  reached<true>(
    () => remove().then(() => true),
    () =>
      read().then(
        () => undefined,
        (error) => (isRefused(error) ? true : Promise.reject(error)),
      ),
  );
