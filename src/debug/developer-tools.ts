import { sharedPreferences } from "@/base-business/preferences";

/** if set, the host loads the scripts from a developer's machine */
export const kDebugPreferenceKey = "debugBundle";
export const kLiveLogPreferenceKey = "debugLiveLog";
export const kUiPreferenceKey = "debugUiComponents";

/** Opens the tools again that were open before the restart. */
export function restoreDeveloperTools(): void {
  if (sharedPreferences.getBool(kLiveLogPreferenceKey))
    import("./app-log-page").then(({ AppLogPage }) => AppLogPage.show()).catchIgnore();
  if (sharedPreferences.getBool(kUiPreferenceKey))
    import("@/debug/app-ui-page").then(({ AppUIPage }) => AppUIPage.show()).catchIgnore();
}
