/** How far the element is scrolled from its upper (or left) end, also where its content begins at the other one. */
export function distanceFromStart(element: Element, axis: "x" | "y"): number {
  const reverse = getComputedStyle(element).flexDirection.endsWith("reverse");
  if (axis === "x") return element.scrollLeft;
  return element.scrollTop + (reverse ? element.scrollHeight - element.clientHeight : 0);
}

/** Whether a finger could move its content. */
export function canScroll(element: Element, axis: "x" | "y"): boolean {
  const room = axis === "x" ? element.scrollWidth - element.clientWidth : element.scrollHeight - element.clientHeight;
  return room > 0 && /auto|scroll/.test(getComputedStyle(element)[axis === "x" ? "overflowX" : "overflowY"]);
}
