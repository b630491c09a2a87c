/**
 * Changes `Date` by the clock's `lead`, which can change later. Also sent to the browser, so it can't use anything else
 * from this module.
 */
export function shiftClock(clock: { lead: number }): void {
  const system = Date;
  const now = () => system.now() + clock.lead;
  globalThis.Date = new Proxy(system, {
    construct: (target, values, derived) => Reflect.construct(target, values.length ? values : [now()], derived),
    apply: () => String(new system(now())),
    get: (target, name) => (name === "now" ? now : Reflect.get(target, name)),
  });
}
