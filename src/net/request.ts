import { type HostHttpFailure, type HostHttpReply, type HostHttpRequest, host } from "@host";
import { LogLevel, LogUtils } from "@/common-base-module/log";
import { maskSecrets } from "@/common-base-module/mask";
import { KIVApiError, KIVNetworkError, KIVNetworkTimeoutError } from "./api-errors";

export interface ApiRequest {
  method: string;
  url: string;
  headers: Record<string, string>;
  body?: string | undefined;
  silent?: boolean;
}

export interface ApiReply {
  request: ApiRequest;
  rsp: HostHttpReply;
  /** the parsed body; null when it is no JSON */
  json: unknown;
  parseError?: unknown;
}

export async function sendRequest(request: ApiRequest): Promise<ApiReply> {
  const { method, url, headers, body } = request;
  const isLogged = !request.silent && LogUtils.isLogged(LogLevel.DEBUG);
  if (isLogged) logRequest(request);
  const rsp = await exchange({ method, url, headers, ...(body !== undefined && { body }) });
  const reply: ApiReply = { request, rsp, json: null };
  try {
    reply.json = JSON.parse(rsp.text);
  } catch (error) {
    reply.parseError = error;
  }
  if (isLogged) logReply(reply);
  return reply;
}

// Errors end up in the log and in crash reports, so the addresses in them must not contain secrets.

/** Sends the request. Rejects only when no reply came; a reply with an error status resolves. */
export function exchange(request: HostHttpRequest): Promise<HostHttpReply> {
  const { method } = request;
  return host.http(request).catch((failure) => {
    const url = maskSecrets(request.url);
    throw (failure as HostHttpFailure)?.name === "HostTimeoutError"
      ? new KIVNetworkTimeoutError(failure, url, method)
      : new KIVNetworkError("网络错误", failure, url, method);
  });
}

export function requireOk({ request, rsp, json }: ApiReply): void {
  if (rsp.ok) return;
  const body = json as { error?: { message?: string } } | null;
  // a gateway explains nothing, and HTTP/2 has no status texts
  const text = body?.error?.message || rsp.statusText || "服务异常，请稍后再试";
  throw new KIVApiError(rsp.status, text, { ...body }, maskSecrets(request.url), request.method);
}

// The log page splits these lines at ", " and " = ": the first piece holds the URL, the second the method, the body or
// the outcome.
const TAG = "KIVApiNetwork._doRequest";

function logRequest({ method, url, headers, body }: ApiRequest): void {
  const fullPath = maskSecrets(url);
  LogUtils.d(`${TAG} fullPath = ${fullPath}, method = ${method}, headers = ${JSON.stringify(maskSecrets(headers))}`);
  LogUtils.d(`${TAG} fullPath = ${fullPath}, body = ${body && JSON.stringify(maskSecrets(JSON.parse(body)))}`);
}

function logReply({ request, rsp, json }: ApiReply): void {
  const outcome = `rsp.ok = ${rsp.ok}, rsp.status = ${rsp.status}, rsp = ${JSON.stringify(maskSecrets(json))}`;
  LogUtils.d(`${TAG} rsp fullPath = ${maskSecrets(request.url)}, ${outcome}`);
}
