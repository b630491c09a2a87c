import { type RefObject, useLayoutEffect, useRef } from "react";
import type { ScrollEvents } from "../face";
import { Scroller } from "./scroller";

/** Connects the element behind the ref to a `Scroller` while the component is mounted. */
export function useScroller(
  events: ScrollEvents,
  axis: "x" | "y",
): [element: RefObject<HTMLDivElement | null>, scroller: RefObject<Scroller | null>] {
  const element = useRef<HTMLDivElement>(null);
  const scroller = useRef<Scroller>(null);
  useLayoutEffect(() => {
    const created = new Scroller(element.current!, axis);
    scroller.current = created;
    return () => created.dispose();
  }, [axis]);
  useLayoutEffect(() => {
    scroller.current!.events = events;
  });
  return [element, scroller];
}
