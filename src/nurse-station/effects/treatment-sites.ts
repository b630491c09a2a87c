/** The kinds of buttons for choosing a site. */
export enum _BodyPositionType {
  body = "body",
  /** a side or position, which comes before the part of the body */
  position = "position",
}

export enum _AcupuncturePointType {
  acupuncture = "acupuncture",
}

export type SiteType = _BodyPositionType | _AcupuncturePointType;

export const position: readonly string[] = ["左侧", "右侧", "双侧", "上部", "下部", "前侧", "后侧", "内侧", "外侧"];

const isPosition = (site: string | undefined): boolean => site !== undefined && position.includes(site);

/** Returns the sites after another button was tapped. */
export function withSite(sites: readonly string[], type: SiteType, site: string): string[] {
  const last = sites.at(-1);
  if (type === _BodyPositionType.position) return isPosition(last) ? [...sites] : [...sites, site];
  const isCombined = type === _BodyPositionType.body && isPosition(last);
  const before = isCombined ? sites.slice(0, -1) : [...sites];
  const added = isCombined ? `${last}${site}` : site;
  return before.includes(added) ? before : [...before, added];
}
