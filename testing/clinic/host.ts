// Replaces `@host` for a client that is drawn without a browser.
import { createElement, type ReactNode, useEffect } from "react";
import type { Host, HostHttpReply, HostHttpRequest, ListViewProps, NavigatorItemProps } from "../../host/toolkit/face";
import { host as device } from "../toolkit";
import type { Place } from "./connection";

export * from "../toolkit";
export { draw } from "./screen";

/** What may become of a call: its answer is lost, the service refuses it, or the answer comes later on. */
export type Fault = "lost" | "refused" | "late";

interface LateAnswer {
  /** where the person was when it was asked for */
  asker: Place;
  come(): void;
}

/** The phone's connection. */
export const traffic = {
  sent: 0,
  pending: 0,
  /** what becomes of the next calls that read, or that change something */
  spoils: { fault: "lost" as Fault, reads: false, count: 0 },
  /** when a call was last spoilt */
  spoilt: { time: 0, acts: Number.NEGATIVE_INFINITY },
  late: [] as LateAnswer[],
  /** Answers where the person is. */
  place: (): Place => ({ page: undefined, acts: 0 }),
};

function faultOf(method: string): Fault | undefined {
  const { spoils } = traffic;
  if (spoils.count === 0 || spoils.reads !== (method === "GET")) return undefined;
  spoils.count--;
  traffic.spoilt = { time: Date.now(), acts: traffic.place().acts };
  return spoils.fault;
}

async function http(request: HostHttpRequest): Promise<HostHttpReply> {
  const asker = traffic.place();
  const fault = faultOf(request.method);
  if (fault === "refused") return { ok: false, status: 500, statusText: "", text: "{}" };
  traffic.sent++;
  traffic.pending++;
  const reply = await device.http(request).finally(() => traffic.pending--);
  if (fault === "lost") throw Object.assign(new Error("网络连接失败"), { name: "HostNetworkError" });
  if (fault === "late") await new Promise<void>((come) => traffic.late.push({ asker, come }));
  return reply;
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
  const rows = Array.from({ length: Math.min(props.numberOfRows, mostRows) }, (_, index) => {
    const id = String(props.getRowKey?.(index) ?? index);
    return createElement("Row", { key: id, id }, props.renderRow(index));
  });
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
