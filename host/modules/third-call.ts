import { emitHostEvent } from "./events";
import type { HostModule } from "./module";

export const thirdCall: HostModule = {
  /** Called when the client is ready for URLs from outside. The first may be in the page's address. */
  register() {
    const address = new URL(location.href);
    const action = address.searchParams.get("action");
    if (!action) return;
    // remove it, so that the page doesn't open again when the client restarts
    address.searchParams.delete("action");
    history.replaceState(history.state, "", address);
    queueMicrotask(() => emitHostEvent("ThirdCall", { action }));
  },
};
