/*
 * Checks which listeners an emission reaches when the list changes during it.
 */
import { expect, test } from "vitest";
import { EventBus } from "./event-bus";

test("an emission reaches those who listened when it began, each once", () => {
  const bus = new EventBus();
  const calls: string[] = [];
  const late = () => calls.push("late");
  const removed = () => calls.push("removed");
  const first = (...args: unknown[]) => {
    calls.push(`first ${args}`);
    // Both changes come too late for the running emission: "removed" is still called, "late" only
    // next time.
    bus.off("update", removed);
    bus.on("update", late);
  };
  bus.on("update", first);
  // Adding the same listener twice counts once.
  bus.on("update", first);
  bus.on("update", removed);
  bus.once("update", () => calls.push("once"));

  bus.emit("update", "A", 1);
  expect(calls).toEqual(["first A,1", "removed", "once"]);
  calls.length = 0;
  bus.emit("update");
  expect(calls).toEqual(["first ", "late"]);

  bus.off("update", first);
  bus.off("update", late);
  // The last `off` removes the event's entry too, and emitting then is harmless.
  expect(bus.events.has("update")).toBe(false);
  bus.emit("update");
});
