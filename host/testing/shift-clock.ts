/** Moves `Date` by so many milliseconds; time goes on. Uses nothing from outside, since it is also sent to pages. */
export function shiftClock(offset: number): void {
  const system = Date;
  const now = () => system.now() + offset;
  globalThis.Date = new Proxy(system, {
    construct: (target, values, derived) => Reflect.construct(target, values.length ? values : [now()], derived),
    apply: () => String(new system(now())),
    get: (target, name) => (name === "now" ? now : Reflect.get(target, name)),
  });
}
