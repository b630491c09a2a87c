import type { Hono } from "hono";
import type { ServiceEnv } from "../http";
import type { World } from "../world/world";
import { auth } from "./auth";
import { plugin } from "./plugin";

/** Adds one area's calls. Paths are relative to the API root. */
export type Area = (world: World) => Hono<ServiceEnv>;

/** Answer without a clinic's token. They have no `c.var.session`. */
export const openAreas: Area[] = [auth, plugin];

/** Everything else: `c.var.session` says who asks, and from which clinic. */
export const areas: Area[] = [];
