import type { RouteOptions, RouteRecord } from "./route";

/** How a route that is off the stack leaves the screen: moving, or still, while its successor comes over it. */
export type WayOut = "moves" | "covered";

interface LeavingRoute {
  record: RouteRecord;
  wayOut: WayOut;
  /** key of the route that it lies on */
  ground: string | undefined;
}

/** Dialogs, sheets and messages let the page below be seen. */
export const isPage = (route: RouteOptions): boolean => !route.passThrough && route.backgroundColor === undefined;

/** What lies on what: the open routes, and among them those that are still seen on their way out. */
export class RouteLayers {
  /** from the top down */
  readonly open: RouteRecord[] = [];
  private leaving: LeavingRoute[] = [];

  /** The toasts that lie above everything else. */
  get floating(): RouteRecord[] {
    const ground = this.grounded[0];
    return this.open.slice(0, ground && this.open.indexOf(ground));
  }

  /** All but the toasts: whoever leaves means the page, not the message over it. */
  get grounded(): RouteRecord[] {
    return this.open.filter((route) => !route.passThrough);
  }

  push(route: RouteRecord): void {
    // a message outlasts the page that it came from, but doesn't hide a new question
    this.open.splice(isPage(route) ? this.floating.length : 0, 0, route);
  }

  /** Takes off routes that lie on each other, given from the top down. What a page among them hides goes unseen. */
  remove(routes: RouteRecord[], wayOut?: WayOut): void {
    const page = routes.findIndex(isPage);
    for (const [position, route] of routes.entries())
      this.takeOff(route, page < 0 || position <= page ? wayOut : undefined);
  }

  private takeOff(record: RouteRecord, wayOut: WayOut | undefined): void {
    const position = this.open.indexOf(record);
    if (position < 0) return;
    this.open.splice(position, 1);
    const ground = this.open[position]?.key;
    if (wayOut) this.leaving.push({ record, wayOut, ground });
    // what still moves out above it lies on the next one now
    else for (const route of this.leaving) if (route.ground === record.key) route.ground = ground;
  }

  /** The route has left the screen. */
  forget(record: RouteRecord): void {
    this.leaving = this.leaving.filter((route) => route.record !== record);
  }

  /** all that is on the screen, from the bottom up */
  get drawn(): { record: RouteRecord; wayOut?: WayOut }[] {
    const drawn: { record: RouteRecord; wayOut?: WayOut }[] = [];
    const drawLeaving = (ground: string | undefined) => {
      for (const route of this.leaving) {
        if (route.ground !== ground) continue;
        drawn.push(route);
        drawLeaving(route.record.key);
      }
    };
    drawLeaving(undefined);
    for (const record of this.open.toReversed()) {
      drawn.push({ record });
      drawLeaving(record.key);
    }
    return drawn;
  }
}
