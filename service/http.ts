import type { Context } from "hono";
import { Hono } from "hono";
import type { Session } from "./world/people/sessions";

/** What a handler knows about the sender of a request: the employee and the clinic. */
export type ServiceEnv = { Variables: { session: Session } };
export type ServiceContext = Context<ServiceEnv>;
/** A record from the client, not checked yet: members may be missing or have another type. */
export type Json = Record<string, any>;

export const area = () => new Hono<ServiceEnv>();

/** Answers a request. `data` can be omitted if the client doesn't read the answer. */
export const ok = (c: ServiceContext, data?: unknown) => c.json({ data });

/** Headers for what others have written, so that a browser never treats it as a page of the client's own origin. */
export const noPage = {
  "content-security-policy": "sandbox; default-src 'none'; style-src 'unsafe-inline'",
  "x-content-type-options": "nosniff",
};

/**
 * Thrown by handlers; answered as `error.code` and `error.message`. Use 401 only for invalid tokens: it signs the
 * client out.
 */
export class ServiceError extends Error {
  constructor(
    readonly status: 400 | 401 | 403 | 404 | 413 | 500,
    message: string,
    readonly code: number = status,
    readonly detail?: unknown,
  ) {
    super(message);
  }
}

/** The JSON record in a request; empty if nothing was sent. */
export async function body(c: ServiceContext): Promise<Json> {
  const text = await c.req.text();
  if (!text) return {};
  let json: unknown;
  try {
    json = JSON.parse(text);
  } catch {
    throw new ServiceError(400, "请求内容不是有效的JSON");
  }
  if (typeof json !== "object" || json === null) throw new ServiceError(400, "请求内容格式不正确");
  return json as Json;
}

/** The token of a request. Calls to the supplies mall use another header for it. */
export const tokenOf = (c: Context) => c.req.header("x-app-token") || c.req.header("mox-weapp-token");

/** Returns a required text, trimmed, and refuses the request if it is missing. Numbers are converted to text. */
export function requiredText(value: unknown, message: string): string {
  const text = typeof value === "number" ? String(value) : value;
  if (typeof text !== "string" || !text.trim()) throw new ServiceError(400, message);
  return text.trim();
}

/** Refuses a request in which members are missing that clients always send, even if only as an empty text. */
export function requireMembers(sent: Json, ...names: string[]): void {
  const missing = names.filter((name) => sent[name] === undefined);
  if (missing.length > 0) throw new ServiceError(400, `缺少参数：${missing.join("、")}`);
}

/** Returns the value, or answers 404 with the message if it is undefined. */
export function found<T>(value: T | undefined, message: string): T {
  if (value === undefined) throw new ServiceError(404, message);
  return value;
}

export interface Page<T> {
  items: T[];
  offset: number;
  limit: number;
  total: number;
}

/** The part of a list that the query's `offset` and `limit` ask for. */
export function page<T>(c: ServiceContext, all: readonly T[], defaultLimit = 20): Page<T> {
  const offset = wholeNumber(c.req.query("offset")) ?? 0;
  const limit = wholeNumber(c.req.query("limit")) ?? defaultLimit;
  return { items: all.slice(offset, offset + limit), offset, limit, total: all.length };
}

const wholeNumber = (text: string | undefined) => (text && /^\d+$/.test(text) ? Number(text) : undefined);
