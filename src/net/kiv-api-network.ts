import type { HostHttpReply } from "@host";
import { JsonMapper, withoutNulls } from "@/common-base-module/json-mapper";
import { kivNetDelegate } from "./kiv-net-delegate";
import { type ApiReply, requireOk, sendRequest } from "./request";

export interface ApiRequestOptions<T = unknown> {
  /** Sent in this order. A list repeats its name, once for each value. */
  queryParameters?: Record<string, any> | undefined;
  /** any JSON value */
  body?: unknown;
  /** the class of the result */
  clazz?: new () => T;
  /** leaves out null and undefined, in the query and in the top level of the body */
  clearUndefined?: boolean;
  /** the result is the whole reply body instead of its `data` */
  useBody?: boolean;
  /** the result is the raw reply (`ApiRsp`); a status that isn't OK rejects all the same */
  useRsp?: boolean;
  /** keeps the request out of the log */
  silent?: boolean;
}

/** What `useRsp` gives. */
export type ApiRsp = HostHttpReply;

/**
 * The only way to the service. `T` is the type that the caller expects. A reply without data resolves to `undefined`:
 * where the service may send none, write the type as `X | undefined`. Members that are null are absent from the result.
 */
export class KIVApiNetwork {
  static delegate = kivNetDelegate;

  static get<T = unknown>(path: string, options?: ApiRequestOptions<T>): Promise<T> {
    return KIVApiNetwork._doRequest("GET", path, options);
  }

  static post<T = unknown>(path: string, options?: ApiRequestOptions<T>): Promise<T> {
    return KIVApiNetwork._doRequest("POST", path, options);
  }

  static put<T = unknown>(path: string, options?: ApiRequestOptions<T>): Promise<T> {
    return KIVApiNetwork._doRequest("PUT", path, options);
  }

  static delete<T = unknown>(path: string, options?: ApiRequestOptions<T>): Promise<T> {
    return KIVApiNetwork._doRequest("DELETE", path, options);
  }

  private static async _doRequest<T>(method: string, path: string, options: ApiRequestOptions<T> = {}): Promise<T> {
    const { delegate } = KIVApiNetwork;
    const url = fullUrl(delegate.prefixHost(), path, options);
    const headers = await delegate.onWillRequest(url, method);
    const reply = await sendRequest({ method, url, headers, body: bodyText(options), silent: !!options.silent });
    delegate.onRsp(reply);
    requireOk(reply);
    return result(reply, options) as T;
  }
}

function fullUrl(root: string, path: string, { queryParameters, clearUndefined }: ApiRequestOptions<any>): string {
  const url = path.startsWith("http") ? path : `${root}/${path}`;
  const query = queryParameters ? queryText(queryParameters, clearUndefined) : "";
  if (!query) return url;
  if (!url.includes("?")) return `${url}?${query}`;
  return url.endsWith("?") || url.endsWith("&") ? url + query : `${url}&${query}`;
}

function queryText(parameters: Record<string, unknown>, clearUndefined = false): string {
  const isKept = (value: unknown) => !clearUndefined || (value !== undefined && value !== null);
  let text = "";
  for (const [name, value] of Object.entries(parameters)) {
    if (!isKept(value)) continue;
    // an empty list leaves a stray "&", which the service ignores
    const values = Array.isArray(value) ? value.filter(isKept) : [value];
    text += (text && "&") + values.map((item) => `${name}=${encodeURIComponent(String(item))}`).join("&");
  }
  return text;
}

function bodyText({ body, clearUndefined }: ApiRequestOptions<any>): string | undefined {
  if (body === undefined) return undefined;
  if (!clearUndefined || body === null || typeof body !== "object" || Array.isArray(body)) return JSON.stringify(body);
  return JSON.stringify(Object.fromEntries(Object.entries(body).filter(([, value]) => value !== null)));
}

function result({ rsp, json, parseError }: ApiReply, { useRsp, useBody, clazz }: ApiRequestOptions<any>): unknown {
  // HTML in place of JSON usually comes from a public network that wants the user to sign in to it first
  if (parseError && (!useRsp || rsp.text.trimStart().startsWith("<"))) throw parseError;
  if (useRsp) return rsp;
  const data = useBody ? json : (json as { data?: unknown } | null)?.data;
  const value = withoutNulls(data);
  if (value === undefined || value === null) return undefined;
  return clazz ? JsonMapper.deserialize(clazz, value) : value;
}
