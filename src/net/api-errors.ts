/** The service refused: a status outside 200 to 299. */
export class KIVApiError extends Error {
  override readonly name = "KIVApiError";

  constructor(
    /** the HTTP status; the service's own error code is `detail.error.code` */
    readonly code: number,
    readonly msg: string,
    /** the whole reply body */
    readonly detail: any,
    readonly url: string,
    readonly method: string,
  ) {
    super(`code:${code}, msg = ${msg}, url = ${url}, method =${method}`);
  }
}

/** No reply came. */
export class KIVNetworkError extends Error {
  override readonly name = "KIVNetworkError";

  constructor(
    /** the sentence to show to the user */
    readonly summaryMessage: string,
    readonly detailError: unknown,
    readonly url: string,
    readonly method: string,
  ) {
    super(`${summaryMessage}:detailError = ${detailError}, url=${url},method=${method}`);
  }
}

export class KIVNetworkTimeoutError extends Error {
  override readonly name = "KIVNetworkTimeoutError";

  constructor(
    readonly detailError: unknown,
    readonly url: string,
    readonly method: string,
  ) {
    super(`detailError=${detailError}, url = ${url}, method=${method}`);
  }
}
