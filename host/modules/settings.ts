/** Where the settings name no supplies mall, the development service plays it too. */
const localMall = "mall.localhost";

/** What whoever serves the page has written into it. The service is where the page comes from, unless that says otherwise. */
export function readSettings(): Record<string, string | undefined> {
  return {
    apiHost: location.origin,
    mallHost: localMall,
    ...JSON.parse(document.getElementById("settings")?.textContent || "{}"),
  };
}

/** Clients call the mall by https only, which the development service doesn't speak. */
export function reachable(url: string): string {
  return url.startsWith(`https://${localMall}/`) ? url.replace(`https://${localMall}`, readSettings().apiHost!) : url;
}
