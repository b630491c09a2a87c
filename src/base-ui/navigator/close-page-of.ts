import { KIVNavigator } from "./kiv-navigator";
import { isPage } from "./route-layers";

/** A view, a BLoC or what a BLoC works with. */
export interface PageMember {
  /** empty until it is drawn */
  readonly routeKey: string;
  readonly isDisposed?: boolean;
}

/**
 * Closes the page, dialog or sheet that a view or BLoC belongs to, wherever it is by now. `KIVNavigator.pop` closes what
 * is on top: after a slow step, that may be another page, which the user has opened meanwhile.
 */
export async function closePageOf(member: PageMember, ...answer: [result?: unknown, animation?: boolean]) {
  if (member.routeKey) await KIVNavigator.removeRoute(member.routeKey, ...answer);
  else if (!member.isDisposed) KIVNavigator.pop(...answer);
}

/** Whether the user still looks at the page, and not at another one or a question above it. */
export function isOnTop({ routeKey, isDisposed }: PageMember): boolean {
  if (!routeKey) return !isDisposed;
  return KIVNavigator.getAllRoutes().find(({ passThrough }) => !passThrough)?._innerKey === routeKey;
}

/** Whether the user sees the page, perhaps under a dialog or a menu. */
export const isInSight = (routeKey: string): boolean =>
  KIVNavigator.getAllRoutes().find(isPage)?._innerKey === routeKey;

/** Leads the user from this page back to its list. If he has gone on to another page, only this one closes. */
export async function returnToList(member: PageMember, listUrl: string): Promise<void> {
  await (isOnTop(member) ? KIVNavigator.popUntil(listUrl, listUrl) : closePageOf(member));
}
