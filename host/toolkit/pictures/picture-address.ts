/** Pictures of the plugin are named by their path, with or without the asset scheme; anything else is an address already. */
export function pictureAddress(source: string): string {
  const path = source.replace(/^(asset|file):\/\//, "").replace(/^\.?\//, "");
  return path.startsWith("assets/") ? import.meta.env.BASE_URL + path : source;
}
