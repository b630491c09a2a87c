import { emitHostEvent } from "./events";
import type { HostModule } from "./module";

export const thirdCall: HostModule = {
  /** The client is ready for calls from outside; the first may stand in the page's address. */
  register() {
    const address = new URL(location.href);
    const action = address.searchParams.get("action");
    if (!action) return;
    // one call opens one page, also when the client starts again
    address.searchParams.delete("action");
    history.replaceState(history.state, "", address);
    queueMicrotask(() => emitHostEvent("ThirdCall", { action }));
  },
};
