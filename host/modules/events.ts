import type { HostSubscription } from "../toolkit/face";

type Listener = (payload: any) => void;

const listeners = new Map<string, Set<Listener>>();

export function onHostEvent(event: string, listener: Listener): HostSubscription {
  // wrapped in a new function, so that the same listener can be added twice and removed once
  const entry: Listener = (payload) => listener(payload);
  const entries = listeners.get(event) ?? new Set();
  listeners.set(event, entries.add(entry));
  return { remove: () => entries.delete(entry) };
}

/** Calls the listeners in the order of their registration. If one fails, the others are still called. */
export function emitHostEvent(event: string, payload?: unknown): void {
  const entries = listeners.get(event);
  for (const entry of [...(entries ?? [])]) {
    if (!entries?.has(entry)) continue;
    try {
      entry(payload);
    } catch (error) {
      queueMicrotask(() => {
        throw error;
      });
    }
  }
}
