import type { HostModule } from "./module";

export const languageType: HostModule = {
  // the host has no texts of its own to translate
  setLanguageType() {},
};
