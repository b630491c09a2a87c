/*
 * Hands out the plugin list and the application update as the Updates store holds them, whoever is
 * signed in.
 */
import { area, ok } from "../../http";
import { Updates } from "../../world/clinic/updates";
import type { World } from "../../world/world";

/** Updates of the client and its host. */
export function plugin(world: World) {
  const updates = world.store(Updates);
  return area()
    .get("/plugin/latestPluginList", (c) => ok(c, updates.plugins))
    .get("/update", (c) => ok(c, updates.application));
}
