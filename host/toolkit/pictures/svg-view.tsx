/*
 * Draws the given paths in one SVG that fills the view, and reports clicks on a path by its name.
 */
import type { ReactNode } from "react";
import { cssColor } from "../color";
import { elementProps } from "../element";
import type { SvgViewProps } from "../face";

/**
 * SVG fills a path with black if no fill is given, so a missing colour must become "none".
 */
const paint = (color: unknown) => (color === undefined ? "none" : cssColor(color as string | number));

export function SvgView(props: SvgViewProps): ReactNode {
  const { onPathClick } = props;
  return (
    <div {...elementProps(props, "host-view")}>
      <svg viewBox={props.viewBox} width="100%" height="100%" aria-hidden="true">
        {props.paths.map(({ name, fill, stroke, ...path }, index) => (
          <path
            key={index}
            {...path}
            data-name={name}
            fill={paint(fill)}
            stroke={paint(stroke)}
            onClick={
              name && onPathClick
                ? (event) => {
                    // Keeps the click from also reaching handlers around the path. Paths without a
                    // name get no handler, so their clicks pass on.
                    event.stopPropagation();
                    onPathClick(name);
                  }
                : undefined
            }
          />
        ))}
      </svg>
    </div>
  );
}
