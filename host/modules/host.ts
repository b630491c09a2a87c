import { frameRect } from "../frame";
import type { Host, HostNode, HostRect, HostView } from "../toolkit/face";
import { onHostEvent } from "./events";
import { http } from "./network";
import { options } from "./options";
import { readSettings } from "./settings";
import { openSocket } from "./socket";
import { callModule } from "./table";

export { globalErrorHandle } from "./error-handle";

let settings: Host["settings"] | undefined;

/** The device as the client sees it. */
export const host: Host = {
  call: callModule,
  on: onHostEvent,
  http,
  socket: openSocket,
  callUIFunction,

  async measureInWindow(view) {
    const frame = frameRect();
    return { ...placeFrom(elementOf(view), frame), statusBarHeight: 0 };
  },
  measureInAncestor: async (view, ancestor) => placeFrom(elementOf(view), elementOf(ancestor).getBoundingClientRect()),

  get platform() {
    return options.platform;
  },
  get screen() {
    return { ...this.window, statusBarHeight: 0, scale: this.pixelRatio };
  },
  get window() {
    const { width, height } = frameRect();
    return { width, height };
  },
  get pixelRatio() {
    return window.devicePixelRatio;
  },
  get settings() {
    settings ??= readSettings();
    return settings;
  },
};

/** Runs a function of a drawn view, by its name and at once. */
export async function callUIFunction(
  view: any,
  name: string,
  args: unknown[],
  callback?: (result: unknown, error?: unknown) => void,
): Promise<void> {
  const run = async () => {
    if (typeof view?.[name] !== "function") throw new Error(`The view has no function "${name}".`);
    return view[name](...args);
  };
  await run().then(
    (result) => callback?.(result),
    (error) => callback?.(undefined, error),
  );
}

function elementOf(view: HostView): Element {
  const node = view && "hostNode" in view ? view.hostNode : (view as HostNode | null | undefined);
  const element = node as unknown as Element | null | undefined;
  if (!element?.isConnected) throw new Error("The view is not on the screen.");
  return element;
}

function placeFrom(element: Element, origin: { x: number; y: number }): HostRect {
  const { x, y, width, height } = element.getBoundingClientRect();
  return { x: x - origin.x, y: y - origin.y, width, height };
}
