/*
 * Encodes the content as a QR code and draws it as an SVG that fills the view: a white square with
 * one path for the dark modules on top.
 */
import { type ReactNode, type Ref, useMemo } from "react";
import { encode } from "uqr";
import { cssColor } from "../color";
import { elementProps } from "../element";
import type { ElementProps, HostNode, Style } from "../face";

/** Scanners need a white border around the code, whatever the background. */
const BORDER = 2;

export function QRCode(
  props: ElementProps & { ref?: Ref<HostNode>; content: string; color?: Style["color"] },
): ReactNode {
  const { content, color = "#000" } = props;
  // Empty content gives no code, and the view stays empty. `size` and `data` both include the
  // border, so they share one coordinate system.
  const code = useMemo(() => (content ? encode(content, { ecc: "M", border: BORDER }) : undefined), [content]);
  return (
    <div {...elementProps(props, "host-view")}>
      {code && (
        <svg viewBox={`0 0 ${code.size} ${code.size}`} width="100%" height="100%" shapeRendering="crispEdges">
          <title>二维码</title>
          <path d={`M0 0h${code.size}v${code.size}H0z`} fill="#fff" />
          <path d={drawModules(code.data)} fill={cssColor(color as string | number)} />
        </svg>
      )}
    </div>
  );
}

/**
 * One unit square for each dark module, in viewBox units: a dark module in column 3 of row 2
 * becomes `M3 2h1v1h-1z`.
 */
const drawModules = (rows: boolean[][]) =>
  rows.flatMap((row, y) => row.map((dark, x) => (dark ? `M${x} ${y}h1v1h-1z` : ""))).join("");
