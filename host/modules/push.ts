import type { HostModule } from "./module";

/**
 * Does nothing: a web page gets no push notifications here. Without a token, the client doesn't register the device.
 */
export const push: HostModule = {
  start() {},
  deviceToken: () => "",
  channelId: () => undefined,
};
