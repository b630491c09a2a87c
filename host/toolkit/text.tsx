/*
 * Draws text in a div and, if a number of lines is given, adds the classes for cutting it off.
 */
import { createElement, type ReactNode } from "react";
import { elementProps } from "./element";
import type { TextProps } from "./face";

export function Text(props: TextProps): ReactNode {
  const { numberOfLines: lines, ellipsizeMode } = props;
  if (!lines) return createElement("div", elementProps(props, "host-text"), props.children);
  const cut = lines === 1 ? "host-line" : ellipsizeMode === "clip" ? "host-lines host-clip" : "host-lines";
  const dom = elementProps(props, `host-text ${cut}${lines === 1 && ellipsizeMode === "clip" ? " host-clip" : ""}`);
  // The style is copied, so that an object shared with other elements isn't changed.
  if (lines > 1) dom.style = { ...dom.style, "--lines": lines } as typeof dom.style;
  return createElement("div", dom, props.children);
}
