import type { RouteOptions, RouteRecord } from "./route";

/** How a closed route leaves the screen: "moves" out, or waits to be "covered" by its successor. */
export type WayOut = "moves" | "covered";

interface LeavingRoute {
  record: RouteRecord;
  wayOut: WayOut;
  /** key of the route below it */
  ground: string | undefined;
}

/** Whether the route hides everything below it. Dialogs, sheets and toasts don't. */
export const isPage = (route: RouteOptions): boolean => !route.passThrough && route.backgroundColor === undefined;

/** The order of the open routes and of the closed ones that are still moving out. */
export class RouteLayers {
  /** from top to bottom */
  readonly open: RouteRecord[] = [];
  private leaving: LeavingRoute[] = [];

  /** The toasts on top of all other routes. */
  get floating(): RouteRecord[] {
    const ground = this.grounded[0];
    return this.open.slice(0, ground && this.open.indexOf(ground));
  }

  /** All routes but those toasts. Going back means the page, not a toast over it. */
  get grounded(): RouteRecord[] {
    return this.open.filter((route) => !route.passThrough);
  }

  push(route: RouteRecord): void {
    // a toast stays above a new page, but must not hide a new dialog
    this.open.splice(isPage(route) ? this.floating.length : 0, 0, route);
  }

  /**
   * Removes neighbouring routes, given from top to bottom. Those below a page among them vanish without an animation.
   */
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
    // routes that are still moving out above the removed one now lie on the next one
    else for (const route of this.leaving) if (route.ground === record.key) route.ground = ground;
  }

  /** Called when the route has left the screen. */
  forget(record: RouteRecord): void {
    this.leaving = this.leaving.filter((route) => route.record !== record);
  }

  /** everything on the screen, from bottom to top */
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
