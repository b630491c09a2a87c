// Replaces `@host` for a client that is drawn without a browser.
import { createElement, type ReactNode, useEffect } from "react";
import type { Host, HostHttpRequest, ListViewProps, NavigatorItemProps } from "../../host/toolkit/face";
import { host as device } from "../toolkit";

export * from "../toolkit";
export { draw } from "./screen";

/** What this phone has sent. `fault` spoils the next change that it sends. */
export const traffic = { sent: 0, pending: 0, fault: undefined as "lost" | "refused" | "late" | undefined };

async function http(request: HostHttpRequest) {
  traffic.sent++;
  traffic.pending++;
  try {
    return await device.http(request);
  } finally {
    traffic.pending--;
  }
}

export const host: Host = Object.create(device, { http: { value: http } });

// ------------------------------------------------------------ views

export const View = "View";
export const Text = "Text";
export const Image = "Image";
export const ScrollView = "ScrollView";
export const RefreshWrapper = "RefreshWrapper";
export const ViewPager = "ViewPager";
export const TextInput = "TextInput";
export const KeyboardDock = "KeyboardDock";
export const WillPopListener = "WillPopListener";
export const CaptureView = "CaptureView";
export const WebFrame = "WebFrame";
export const QRCode = "QRCode";
export const SvgView = "SvgView";
export const TouchListenerView = "TouchListenerView";
export const Wheel = "Wheel";
export const PinchImage = "PinchImage";

export function NavigatorItem({ children, ...props }: NavigatorItemProps): ReactNode {
  const { closing, onClosed } = props;
  useEffect(() => {
    if (closing) onClosed?.();
  }, [closing, onClosed]);
  return createElement("NavigatorItem", props as object, children);
}

/** Nobody looks further down a list. */
const mostRows = 30;

export function ListView({ header, footer, ...props }: ListViewProps): ReactNode {
  const rows = Array.from({ length: Math.min(props.numberOfRows, mostRows) }, (_, index) =>
    createElement("Row", { key: props.getRowKey?.(index) ?? index }, props.renderRow(index)),
  );
  return createElement("ListView", props as object, header, rows, footer);
}
export const ReverseList = ListView;

/** Nothing moves: an animation ends at once. */
export class HostAnimation {
  start(onEnd?: () => void): void {
    if (onEnd) setTimeout(onEnd);
  }
  update(_: object, onEnd?: () => void): void {
    this.start(onEnd);
  }
  destroy(): void {}
}
