/**
 * Pictures of the plugin are given by their path, with or without the asset scheme. Anything else already is an
 * address.
 */
export function pictureAddress(source: string): string {
  const path = source.replace(/^(asset|file):\/\//, "").replace(/^\.?\//, "");
  return path.startsWith("assets/") ? import.meta.env.BASE_URL + path : source;
}
