/*
 * Sends the application to the background and back twice, with a focused input only the first
 * time, and records what happens to the input and which states are emitted.
 */
import { device, emitHostEvent } from "@testing/toolkit";
import { afterEach, expect, test } from "vitest";
import { focusedInput } from "@/base-ui/utils/focused-input";
import { AppState } from "./app-state";

afterEach(() => {
  focusedInput.current = undefined;
  device.platform = "ios";
});

test.each([
  ["android", ["blur", "focus"]],
  ["ios", []],
  ["ohos", []],
] as const)("on %s an input under the hidden application", (platform, expected) => {
  device.platform = platform;
  const calls: string[] = [];
  focusedInput.current = { focus: () => calls.push("focus"), blur: () => calls.push("blur") };
  const states: boolean[] = [];
  const subscription = AppState.foregroundState.subscribe((state) => states.push(state));
  emitHostEvent("appEnterBackground");
  emitHostEvent("appEnterForeground");
  // The second round starts without an input, so the one remembered from the first must not be
  // focused again.
  focusedInput.current = undefined;
  emitHostEvent("appEnterBackground");
  emitHostEvent("appEnterForeground");
  subscription.unsubscribe();
  expect(calls).toEqual(expected);
  // The first true is the current state, which a BehaviorSubject emits on subscribing.
  expect(states).toEqual([true, false, true, false, true]);
});
