/** What whoever serves the page has written into it. The service is where the page comes from, unless that says otherwise. */
export function readSettings(): Record<string, string | undefined> {
  return { apiHost: location.origin, ...JSON.parse(document.getElementById("settings")?.textContent || "{}") };
}
