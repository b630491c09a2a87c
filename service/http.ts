import type { Context } from "hono";
import { Hono } from "hono";
import type { Session } from "./world/people";

/** What a handler finds beside the request: who asks, and from which clinic. */
export type ServiceEnv = { Variables: { session: Session } };
export type ServiceContext = Context<ServiceEnv>;

export const area = () => new Hono<ServiceEnv>();

/** A reply in the service's form. */
export const ok = (c: ServiceContext, data: unknown = {}) => c.json({ data });

/** Thrown by any handler; becomes a reply with `error.code` and `error.message`. */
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
