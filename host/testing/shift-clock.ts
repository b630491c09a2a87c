/** Moves `Date` by the clock's lead, now and whenever that changes. Uses nothing from outside, since it is also sent to pages. */
export function shiftClock(clock: { lead: number }): void {
  const system = Date;
  const now = () => system.now() + clock.lead;
  globalThis.Date = new Proxy(system, {
    construct: (target, values, derived) => Reflect.construct(target, values.length ? values : [now()], derived),
    apply: () => String(new system(now())),
    get: (target, name) => (name === "now" ? now : Reflect.get(target, name)),
  });
}
