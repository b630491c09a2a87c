import { area, ok } from "../http";

/** Newer builds of client and host. This service has none to offer. */
export const plugin = () =>
  area()
    .get("/plugin/latestPluginList", (c) => ok(c, []))
    .get("/update", (c) => ok(c, null));
