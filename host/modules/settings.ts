/** The address of the supplies mall when the settings name none. The development service then answers its calls. */
const localMall = "mall.localhost";

/** Settings that the server has written into the page. By default the service is at the page's own address. */
export function readSettings(): Record<string, string | undefined> {
  return {
    apiHost: location.origin,
    mallHost: localMall,
    ...JSON.parse(document.getElementById("settings")?.textContent || "{}"),
  };
}

/**
 * The client calls the mall by https, which the development service doesn't speak: sends those calls to the service's
 * own address.
 */
export function reachable(url: string): string {
  return url.startsWith(`https://${localMall}/`) ? url.replace(`https://${localMall}`, readSettings().apiHost!) : url;
}
