/*
 * Draws a plain div with the host's view class and exposes the optional tagName as a data
 * attribute.
 */
import { createElement, type ReactNode } from "react";
import { elementProps } from "./element";
import type { ViewProps } from "./face";

export function View(props: ViewProps): ReactNode {
  const dom = elementProps(props, "host-view");
  if (props.tagName) dom["data-tag"] = props.tagName;
  return createElement("div", dom, props.children);
}
