import { vi } from "vitest";
import type { Phone } from "./phone";

/** All that are switched on. */
export const phones = new Set<Phone>();

/** Waits until no phone asks the service any more. The clock, which all of them share, goes on by about a second. */
export async function settle(): Promise<void> {
  const sent = () => [...phones].reduce((sum, { client }) => sum + client.traffic.sent, 0);
  const isBusy = () => [...phones].some(({ client, modules }) => client.traffic.pending > 0 || modules.isLoading);
  for (let calm = 0, rounds = 0; calm < 4 && rounds < 60; calm++, rounds++) {
    const before = sent();
    do await new Promise(setImmediate);
    while (isBusy());
    await vi.advanceTimersByTimeAsync(200);
    if (sent() !== before) calm = 0;
  }
}

/** Everybody puts his phone aside until the next morning. A phone that sleeps runs no timers. */
export async function sleep(): Promise<void> {
  for (const phone of phones) await phone.switchTo("Background");
  vi.setSystemTime(new Date().setHours(32, 0));
  for (const phone of phones) await phone.switchTo("Foreground");
}
