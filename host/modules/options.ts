import type { Host } from "../toolkit/face";

/** The device's properties that the developer panel can change. */
export interface DeviceOptions {
  platform: Host["platform"];
  appVersion: string;
  frameWidth: number;
  /** replaces the browser's own answers about permissions */
  permissions: Record<string, number | undefined>;
}

const KEY = "host-options";

export const options: DeviceOptions = {
  // the client has the fewest special cases for this platform
  platform: "ios",
  appVersion: "2.9.0.0100",
  frameWidth: 390,
  permissions: {},
  // read here, since the client asks for some of them while its scripts load
  ...(typeof document === "object" && JSON.parse(localStorage.getItem(KEY) ?? "{}")),
};

export function changeOptions(changes: Partial<DeviceOptions>): void {
  Object.assign(options, changes);
  localStorage.setItem(KEY, JSON.stringify(options));
}

export function forgetOptions(): void {
  localStorage.removeItem(KEY);
}
