import type { Style } from "@host";
import type { ReactElement } from "react";
import type { Completer } from "@/common-base-module/async";

export enum TransitionType {
  none = "none",
  inFromBottom = "inFromBottom",
  ordinary = "ordinary",
}

export interface RouteOptions {
  transitionType?: TransitionType | undefined;
  /** Mask over the routes below, 0 for a clear one; a number is ARGB. Without one the route is a page, which hides them. */
  backgroundColor?: number | string | undefined;
  /** The mask fades in and out. */
  enableBackgroundAnimation?: boolean | undefined;
  justifyContent?: Style["justifyContent"] | undefined;
  alignItems?: Style["alignItems"] | undefined;
  dismissWhenTouchOutside?: boolean | undefined;
  /** false: leaving the route doesn't wait for the keyboard to close */
  autoBlurText?: boolean | undefined;
  routeName?: string | undefined;
  clearStack?: boolean | undefined;
  replace?: boolean | undefined;
  /** false: the system's swipe from the edge doesn't take the route away, for pages on which it would lose work */
  enableGestureRecognizer?: boolean | undefined;
  /** The page answers the system back itself: OpenHarmony asks it only then. */
  ohosWillPop?: boolean | undefined;
  /**
   * For what only speaks and asks nothing (toasts). It floats above all other routes: touches, pops and the system back
   * belong to the route below, which loses this one to a back press only when it doesn't take the press itself.
   */
  passThrough?: boolean | undefined;
  /** A `UniqueKey` of the opener's, for `removeRoute`. */
  _innerKey?: string | undefined;
}

export interface RouteRecord extends RouteOptions {
  page: ReactElement;
  _innerKey: string;
  key: string;
  completer: Completer<any>;
}

let lastKey = 0;
/** unique within the run */
export const UniqueKey = (): string => `key-${++lastKey}`;
