// Unit tests run at three in the afternoon, whatever the hour: the example clinics have a working day behind them then,
// and "today" doesn't end in the middle of a test.
const system = Date;
const offset = new system().setHours(15, 0, 0, 0) - system.now();
const now = () => system.now() + offset;

globalThis.Date = new Proxy(system, {
  construct: (target, values, derived) => Reflect.construct(target, values.length ? values : [now()], derived),
  apply: () => String(new system(now())),
  get: (target, name) => (name === "now" ? now : Reflect.get(target, name)),
});
