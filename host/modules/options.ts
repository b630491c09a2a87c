import type { Host } from "../toolkit/face";

/** What the developer panel changes about this device. */
export interface DeviceOptions {
  platform: Host["platform"];
  appVersion: string;
  frameWidth: number;
  /** answers in place of the browser's own */
  permissions: Record<string, number | undefined>;
}

const KEY = "host-options";

export const options: DeviceOptions = {
  // the platform with the fewest special cases in the client
  platform: "ios",
  appVersion: "2.9.0.0100",
  frameWidth: 390,
  permissions: {},
};

export function loadOptions(): void {
  Object.assign(options, JSON.parse(localStorage.getItem(KEY) ?? "{}"));
}

export function changeOptions(changes: Partial<DeviceOptions>): void {
  Object.assign(options, changes);
  localStorage.setItem(KEY, JSON.stringify(options));
}

export function forgetOptions(): void {
  localStorage.removeItem(KEY);
}
