import type { HostModule } from "./module";

/** Nobody collects usage figures here. */
export const statistics: HostModule = {
  init() {},
  beginPage() {},
  endPage() {},
  event() {},
};
