import type { HostModule } from "./module";

/** Does nothing: usage figures aren't collected here. */
export const statistics: HostModule = {
  init() {},
  beginPage() {},
  endPage() {},
  event() {},
};
