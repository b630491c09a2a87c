import type { HostModule } from "./module";

/** No push service reaches a page: it has no token, so the client registers nothing. */
export const push: HostModule = {
  start() {},
  deviceToken: () => "",
  channelId: () => undefined,
};
