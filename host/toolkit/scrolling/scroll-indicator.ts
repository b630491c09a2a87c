import { distanceFromStart } from "./scroll-edge";

const SHORTEST = 24;
const STAYS = 600;

let mark: HTMLElement | undefined;
let timer: ReturnType<typeof setTimeout> | undefined;

/**
 * Shows a thin scroll indicator beside the element that is scrolled. The browser's own scroll bars would take space
 * from the content on a desktop. There is a single indicator, outside the body, so that its moves don't count as
 * changes of the page.
 */
export function showIndicator(element: HTMLElement, axis: "x" | "y"): void {
  if (element.dataset.indicator !== "true") return;
  if (!mark) {
    mark = document.createElement("div");
    mark.className = "host-indicator";
    document.documentElement.append(mark);
  }
  const view = element.getBoundingClientRect();
  const [length, shown, content] =
    axis === "x"
      ? [view.width, element.clientWidth, element.scrollWidth]
      : [view.height, element.clientHeight, element.scrollHeight];
  if (content <= shown) return;
  const size = Math.max(SHORTEST, (length * shown) / content);
  const start = (distanceFromStart(element, axis) / (content - shown)) * (length - size);
  const [x, y] = axis === "x" ? [view.left + start, view.bottom - 5] : [view.right - 5, view.top + start];
  mark.style.cssText = `translate:${x}px ${y}px;${axis === "x" ? "width" : "height"}:${size}px;opacity:1`;
  clearTimeout(timer);
  timer = setTimeout(() => {
    mark!.style.opacity = "0";
  }, STAYS);
}
