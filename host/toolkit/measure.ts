import { frameElement, frameRect } from "../frame";
import type { HostNode, HostRect, HostView } from "./face";

/** How much larger than laid out the phone's frame is drawn. */
export function frameScale(): number {
  const frame = frameElement();
  return frame.getBoundingClientRect().width / frame.offsetWidth || 1;
}

/** Converts a point of the page to a point of the phone's window. */
export function windowPoint(clientX: number, clientY: number): { x: number; y: number } {
  const frame = frameRect();
  const scale = frameScale();
  return { x: (clientX - frame.x) / scale, y: (clientY - frame.y) / scale };
}

export function elementOf(view: HostView): HTMLElement | undefined {
  const node = view && "hostNode" in view ? view.hostNode : (view as HostNode | null | undefined);
  return node instanceof HTMLElement ? node : undefined;
}

/** Undefined if the view isn't on the page. */
export function measureInWindow(view: HostView): HostRect | undefined {
  const element = elementOf(view);
  if (!element?.isConnected) return undefined;
  const { left, top, width, height } = element.getBoundingClientRect();
  const scale = frameScale();
  return { ...windowPoint(left, top), width: width / scale, height: height / scale };
}

export function measureInAncestor(view: HostView, ancestor: HostView): HostRect | undefined {
  const [inner, outer] = [measureInWindow(view), measureInWindow(ancestor)];
  return inner && outer && { ...inner, x: inner.x - outer.x, y: inner.y - outer.y };
}
