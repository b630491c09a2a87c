/*
 * Sends one request and sorts the outcomes. A reply with an error status is still a reply and
 * resolves with `ok: false`. A reply that is missing or breaks off rejects, with an error whose
 * `name` tells a timeout from other failures.
 */
import type { HostHttpFailure, HostHttpReply, HostHttpRequest } from "../toolkit/face";
import { reachable } from "./settings";

/** The function that sends requests; tests replace it. */
export const network = { fetch: (request: Request): Promise<Response> => fetch(request) };

export async function http({ timeout = 30_000, ...request }: HostHttpRequest): Promise<HostHttpReply> {
  const signal = AbortSignal.timeout(timeout);
  try {
    const reply = await network.fetch(
      new Request(reachable(request.url), {
        method: request.method,
        headers: request.headers,
        body: request.body as BodyInit | undefined,
        credentials: "omit",
        // it would take the employee's token along to another host
        redirect: "error",
        signal,
      }),
    );
    // Read inside the `try`, so that a failure halfway through the body gets its name below too.
    return { ok: reply.ok, status: reply.status, statusText: reply.statusText, text: await reply.text() };
  } catch (cause) {
    // The signal decides, not the kind of `cause`. An address that `new Request` can't parse also
    // ends here, as a `HostNetworkError`.
    const failure = new Error(signal.aborted ? "请求超时" : "网络连接失败", { cause }) as HostHttpFailure;
    failure.name = signal.aborted ? "HostTimeoutError" : "HostNetworkError";
    throw failure;
  }
}
