import type { Context } from "hono";
import { Hono } from "hono";
import type { Session } from "./world/people/sessions";

/** What a handler finds beside the request: who asks, and from which clinic. */
export type ServiceEnv = { Variables: { session: Session } };
export type ServiceContext = Context<ServiceEnv>;
/** A record as the client sent it: any member may be missing or of another kind. */
export type Json = Record<string, any>;

export const area = () => new Hono<ServiceEnv>();

/** A reply in the service's form; without `data` where nobody reads an answer. */
export const ok = (c: ServiceContext, data?: unknown) => c.json({ data });

/** Thrown by any handler; becomes a reply with `error.code` and `error.message`. 401 is for tokens alone: it signs the client out. */
export class ServiceError extends Error {
  constructor(
    readonly status: 400 | 401 | 403 | 404 | 409 | 413 | 500,
    message: string,
    readonly code: number = status,
    readonly detail?: unknown,
  ) {
    super(message);
  }
}

/** The request's record; empty when nothing was sent. */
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

/** The supplies mall's calls carry the token in a header of their own. */
export const tokenOf = (c: Context) => c.req.header("x-app-token") || c.req.header("mox-weapp-token");

/** For what a call can't do without. Numbers count as texts. */
export function requiredText(value: unknown, message: string): string {
  const text = typeof value === "number" ? String(value) : value;
  if (typeof text !== "string" || !text.trim()) throw new ServiceError(400, message);
  return text.trim();
}

/** For what clients always send, if only an empty text. */
export function requireMembers(sent: Json, ...names: string[]): void {
  const missing = names.filter((name) => sent[name] === undefined);
  if (missing.length > 0) throw new ServiceError(400, `缺少参数：${missing.join("、")}`);
}

/** What `find` gives, or a 404 with the message. */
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
