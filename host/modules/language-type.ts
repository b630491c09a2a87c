import type { HostModule } from "./module";

export const languageType: HostModule = {
  // the host has no texts that follow the client's language
  setLanguageType() {},
};
