import { type ReactNode, useLayoutEffect, useRef, useState } from "react";
import { elementProps } from "../element";
import type { ElementProps } from "../face";
import { WheelScroll } from "./wheel-scroll";
import "./wheel.css";

/**
 * Shows the row at `initialIndex` in the middle; a new value turns the wheel there. Reports where the user stops it.
 */
export function Wheel(
  props: ElementProps & { items: string[]; initialIndex: number; onSelect?: (event: { index: number }) => void },
): ReactNode {
  const { items, initialIndex } = props;
  const column = useRef<HTMLDivElement>(null);
  const [scroll] = useState(() => new WheelScroll());
  scroll.onSelect = props.onSelect;
  useLayoutEffect(() => scroll.attach(column.current!), [scroll]);
  useLayoutEffect(() => scroll.show(initialIndex), [scroll, initialIndex]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: rows have come or gone around the chosen one
  useLayoutEffect(() => scroll.keep(), [scroll, items.length]);

  return (
    <div {...elementProps(props, "host-view host-wheel")}>
      <div ref={column} className="host-wheel-column">
        {items.map((item, index) => (
          <div
            key={index}
            className="host-wheel-row"
            onClick={(event) => {
              event.stopPropagation();
              scroll.choose(index);
            }}
          >
            {item}
          </div>
        ))}
      </div>
    </div>
  );
}
