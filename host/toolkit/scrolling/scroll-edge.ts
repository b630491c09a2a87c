/** How far the element is scrolled from its upper or left end, even if its content begins at the opposite end. */
export function distanceFromStart(element: Element, axis: "x" | "y"): number {
  const reverse = getComputedStyle(element).flexDirection.endsWith("reverse");
  if (axis === "x") return element.scrollLeft;
  return element.scrollTop + (reverse ? element.scrollHeight - element.clientHeight : 0);
}

/** Whether a finger could scroll the element. */
export function canScroll(element: Element, axis: "x" | "y"): boolean {
  const room = axis === "x" ? element.scrollWidth - element.clientWidth : element.scrollHeight - element.clientHeight;
  return room > 0 && /auto|scroll/.test(getComputedStyle(element)[axis === "x" ? "overflowX" : "overflowY"]);
}
