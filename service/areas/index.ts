import type { Hono } from "hono";
import type { ServiceEnv } from "../http";
import type { World } from "../world/world";

/** Adds one area's calls. Paths are relative to the API root. */
export type Area = (world: World) => Hono<ServiceEnv>;

export const areas: Area[] = [];
