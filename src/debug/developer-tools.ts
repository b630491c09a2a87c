import { sharedPreferences } from "@/base-business/preferences";

/** the host loads the plugin's scripts from a developer's machine */
export const kDebugPreferenceKey = "debugBundle";
export const kLiveLogPreferenceKey = "debugLiveLog";
export const kUiPreferenceKey = "debugUiComponents";

/** The tools that a developer left on are there again after a restart. */
export function restoreDeveloperTools(): void {
  if (sharedPreferences.getBool(kLiveLogPreferenceKey))
    import("./app-log-page").then(({ AppLogPage }) => AppLogPage.show()).catchIgnore();
  if (sharedPreferences.getBool(kUiPreferenceKey))
    import("@/home/app-ui-page").then(({ AppUIPage }) => AppUIPage.show()).catchIgnore();
}
