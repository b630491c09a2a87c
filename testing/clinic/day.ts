// The clinic that lives by itself. `rollDay` rolls what people do on a day, `live` lets them do it on their phones and
// checks the laws after each step, `shorten` finds the few steps that break one.
//
// What it runs on, in a quarter of an hour: this file, `clinic.ts` (the service and the clock, which all phones share) and
// `phone.ts` (the client in somebody's hands). `connection.ts` spoils what a phone asks. `../headless/` draws the client
// without a browser.
//
// Lists that you may add to. For this you need no more than `Phone.follow`, and what can be read on a `Screen`:
// - `laws.ts`: what must always be so
// - `people/`: who does what, one file for each desk
// - `settings.ts`: how clinics differ; `beginnings.ts`: what has happened before
// - `ways….test.ts`: different ways that must lead to the same sheet. `phrases.ts` has what many ways share
import { beginnings } from "./beginnings";
import { Clinic } from "./clinic";
import { laws } from "./laws";
import { chooseBy, NotThere, numbersFrom } from "./luck";
import { teams, type Worker } from "./people";
import { settings } from "./settings";

/** Tells everything that is done, and where steps get stuck. */
const talks = !!process.env.ROAM_TALK;

/** Answers what is wrong in the clinic, or nothing. */
export type Law = (clinic: Clinic) => string | undefined;

interface Broken {
  /** the law, or the name of a step that must work */
  law: string;
  what: string;
}

export interface Fault extends Broken {
  /** what was done, the last line being the one that broke the law */
  story: string[];
}

/** Faults of one kind differ in numbers and ids alone. */
export const kindOf = ({ law, what }: Broken): string => `${law}: ${what.replaceAll(/[\da-f]{32}|[\d.]+/g, "0")}`;

/** Something that happens on a day. It answers a line for the story, and what went wrong. */
type Act = (clinic: Clinic) => Promise<{ told: string | undefined; broken?: Broken }>;

const lineOf =
  (told: string): Act =>
  async (clinic) => {
    await clinic.tell(told).catch(endStep);
    return { told };
  };

/** Nobody can do what his screen doesn't offer. */
function endStep(error: unknown): void {
  if (!(error instanceof NotThere)) throw error;
  if (talks) console.log(error.message);
}

/** What a step leaves open, such as which row of a list, is chosen by its own luck. So it stays the same in a shorter day. */
const stepOf =
  ({ name, steps }: Worker, step: string, luck: number): Act =>
  async (clinic) => {
    const phone = await clinic.phoneOf(name);
    phone.done = [];
    phone.connection.disturbed = undefined;
    const pick = chooseBy(numbersFrom(luck));
    const follow = (way: string) => phone.follow(way, pick);
    const does = steps[step]!;
    let what: unknown;
    try {
      what = await (typeof does === "string" ? follow(does) : does({ phone, pick, follow }));
    } catch (error) {
      endStep(error);
    }
    // whoever sees that a page couldn't be loaded tries again
    if (!phone.connection.isBad) await phone.follow("点击刷新?");
    return { told: phone.told, ...(typeof what === "string" && { broken: { law: step, what } }) };
  };

/** A day of one of the teams. With `people`, only these work. */
export function rollDay(seed: number, length: number, people?: readonly string[]): Act[] {
  const random = numbersFrom(seed);
  const one = chooseBy(random);
  const isHere = ({ name }: Worker) => !people || people.includes(name.replace(/\d$/, ""));
  const staff = one(teams.map((all) => all.filter(isHere)).filter((all) => all.length > 0));
  const rules = Object.keys(settings).filter(() => random() < 0.1);
  const earlier = beginnings.filter(
    (story) => random() < 0.3 && staff.some(({ name }) => story.at(-1)!.startsWith(name)),
  );
  const steps = Array.from({ length }, () => {
    const worker = one(staff);
    return stepOf(worker, one(Object.keys(worker.steps)), Math.floor(random() * 2 ** 31));
  });
  return [...[...rules, ...earlier.flat()].map(lineOf), ...steps];
}

/** Lives through the day until a law is broken that isn't muted. */
export async function live(day: Act[], muted: ReadonlySet<string> = new Set()): Promise<Fault | undefined> {
  const clinic = new Clinic();
  const story: string[] = [];
  try {
    for (const act of day) {
      const { told, broken } = await act(clinic);
      if (told) story.push(told);
      const fault = [...(broken ? [broken] : []), ...brokenIn(clinic)].find((one) => !muted.has(kindOf(one)));
      if (fault) return { ...fault, story };
    }
    if (talks) console.log(story.join("\n"));
    return undefined;
  } finally {
    clinic.close();
  }
}

export const brokenIn = (clinic: Clinic): Broken[] =>
  Object.entries(laws).flatMap(([law, check]) => {
    const what = check(clinic);
    return what ? [{ law, what }] : [];
  });

/** Leaves out halves, quarters and at last single acts, as long as the same law is broken. */
export async function shorten(day: Act[], fault: Fault, muted?: ReadonlySet<string>): Promise<Fault> {
  let [best, shortest] = [fault, day];
  for (let size = Math.ceil(day.length / 2); size >= 1; size = size === 1 ? 0 : Math.ceil(size / 2)) {
    for (let from = 0; from < shortest.length; ) {
      const fewer = shortest.toSpliced(from, size);
      const same = await live(fewer, muted);
      if (same && kindOf(same) === kindOf(fault)) [best, shortest] = [same, fewer];
      else from += size;
    }
  }
  return best;
}
