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
  /**
   * Colour of the mask over the routes below, as text or ARGB number; 0 is transparent. Without a colour the route is a
   * page, which hides them.
   */
  backgroundColor?: number | string | undefined;
  /** Whether the mask fades in and out. */
  enableBackgroundAnimation?: boolean | undefined;
  justifyContent?: Style["justifyContent"] | undefined;
  alignItems?: Style["alignItems"] | undefined;
  /** what a tap beside the content does: close the route, nothing, or something else */
  dismissWhenTouchOutside?: boolean | (() => void) | undefined;
  /** false: leaving the route doesn't wait for the keyboard to close */
  autoBlurText?: boolean | undefined;
  routeName?: string | undefined;
  clearStack?: boolean | undefined;
  replace?: boolean | undefined;
  /** false disables the system's back swipe from the edge, for pages on which it would lose work */
  enableGestureRecognizer?: boolean | undefined;
  /**
   * For messages that need no answer (toasts). The route floats above all others, which still get touches, pops and the
   * system's back. A back press that the page doesn't handle itself closes this route first.
   */
  passThrough?: boolean | undefined;
  /** A `UniqueKey` that the opener has made, to close the route with `removeRoute`. */
  _innerKey?: string | undefined;
}

export interface RouteRecord extends RouteOptions {
  page: ReactElement;
  _innerKey: string;
  key: string;
  completer: Completer<any>;
}

let lastKey = 0;
/** a new key, unique until the client is closed */
export const UniqueKey = (): string => `key-${++lastKey}`;
