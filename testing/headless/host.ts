// Replaces `@host` for a client that is drawn without a browser: React makes plain objects of its views.
import { createContext, createElement, type ReactNode, useEffect } from "react";
import createRenderer from "react-reconciler";
import type { Wheel as HostWheel, ListViewProps, NavigatorItemProps } from "../../host/toolkit/face";
import { Drawn } from "./drawn";

export * from "../toolkit";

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

type WheelProps = Parameters<typeof HostWheel>[0];

/** Whoever taps an item has turned the wheel there. */
export function Wheel({ items, onSelect }: WheelProps): ReactNode {
  return items.map((item, index) => {
    const onClick = () => onSelect?.({ index });
    return createElement("View", { key: index, onClick } as object, item);
  });
}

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

// ------------------------------------------------------------ React

/** React's urgency of what follows a tap. */
const tap = 2;
const insert = (parent: Drawn, child: Drawn, before?: Drawn) => parent.insert(child, before);
const remove = (parent: Drawn, child: Drawn) => parent.remove(child);
const hide = (hidden: boolean) => (view: Drawn) => {
  view.hidden = hidden;
};
const nothing = () => null;

/** What React asks of whatever it draws on. */
const drawing = {
  supportsMutation: true,
  supportsPersistence: false,
  supportsHydration: false,
  isPrimaryRenderer: true,
  supportsMicrotasks: true,
  scheduleMicrotask: queueMicrotask,
  scheduleTimeout: setTimeout,
  cancelTimeout: clearTimeout,
  noTimeout: -1,
  HostTransitionContext: createContext(null),
  getPublicInstance: (view: Drawn) => view,
  // every change is drawn at once, as after a tap
  getCurrentUpdatePriority: () => tap,
  resolveUpdatePriority: () => tap,

  createInstance: (type: string, props: object) => new Drawn(type, props),
  createTextInstance: (text: string) => new Drawn("text", { text }),
  finalizeInitialChildren: (_: Drawn, _type: string, props: any) =>
    !!(props.onLayout || props.autoFocus || props.onAttachedToWindow),
  commitMount(view: Drawn, _type: string, props: any): void {
    props.onAttachedToWindow?.();
    props.onLayout?.({ layout: { x: 0, y: 0, width: 390, height: 44 } });
    if (props.autoFocus) view.focus();
  },
  commitUpdate: (view: Drawn, _type: string, _before: object, props: object) => view.become(props),
  commitTextUpdate: (view: Drawn, _: string, text: string) => view.become({ text }),
  appendInitialChild: insert,
  appendChild: insert,
  appendChildToContainer: insert,
  insertBefore: insert,
  insertInContainerBefore: insert,
  removeChild: remove,
  removeChildFromContainer: remove,
  clearContainer: (parent: Drawn) => void parent.children.splice(0),
  hideInstance: hide(true),
  hideTextInstance: hide(true),
  unhideInstance: hide(false),
  unhideTextInstance: hide(false),
};

/** What React calls besides has nothing to do here. */
const renderer = createRenderer(
  new Proxy(drawing, { get: (all, name) => (name in all ? all[name as never] : nothing) }),
);

/** Draws the element, and answers the root of what is drawn. */
export function draw(element: ReactNode): Drawn {
  const root = new Drawn("root", {});
  const report = (error: unknown) => console.error(error);
  // errors that a page catches itself are on the screen
  const container = renderer.createContainer(root, 1, null, false, null, "", report, nothing, report, nothing, null);
  renderer.updateContainerSync(element, container, null, null);
  renderer.flushSyncWork();
  return root;
}
