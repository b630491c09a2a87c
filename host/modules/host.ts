/*
 * Joins the host's modules into the one object through which the client reaches the device. Window
 * size, pixel ratio and platform are getters, so each access asks for the present value, while the
 * settings are read once and kept.
 */
import { windowSize } from "../frame";
import type { Host, HostRect } from "../toolkit/face";
import { measureInAncestor, measureInWindow } from "../toolkit/measure";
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

  // Being async, this turns the error thrown by `onScreen` into a rejected promise.
  measureInWindow: async (view) => onScreen(measureInWindow(view)),
  measureInAncestor: async (view, ancestor) => onScreen(measureInAncestor(view, ancestor)),

  get platform() {
    return options.platform;
  },
  get screen() {
    // Built from the getters below through `this`, so the screen is as large as the phone's
    // window.
    return { ...this.window, statusBarHeight: 0, scale: this.pixelRatio };
  },
  get window() {
    return windowSize();
  },
  get pixelRatio() {
    return window.devicePixelRatio;
  },
  get settings() {
    settings ??= readSettings();
    return settings;
  },
};

/** Calls a function of a drawn view by its name. */
export async function callUIFunction(
  view: any,
  name: string,
  args: unknown[],
  callback?: (result: unknown, error?: unknown) => void,
): Promise<void> {
  // The async wrapper makes a missing function, a thrown error and a rejected promise look the
  // same, so each reaches the callback as its second argument.
  const run = async () => {
    if (typeof view?.[name] !== "function") throw new Error(`The view has no function "${name}".`);
    return view[name](...args);
  };
  await run().then(
    (result) => callback?.(result),
    (error) => callback?.(undefined, error),
  );
}

function onScreen(place: HostRect | undefined): HostRect {
  if (!place) throw new Error("The view is not on the screen.");
  return place;
}
