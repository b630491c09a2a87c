// The clinic that lives by itself. `rollDay` rolls what people do on a day, `live` lets them do it on their phones and
// looks after each step for what is wrong, `shorten` finds the few steps that lead there.
//
// To understand how it works, read this file, `clinic.ts` (the service and the clock, which all phones share) and `phone.ts`
// (the client in somebody's hands, and the words in which all of this is told).
//
// Lists that you may add to. For this you need no more than `Phone.follow`, and what can be read on a `Screen`:
// - `laws.ts`: what must always be so
// - `people/`: who does what, one file for each desk
// - `events.ts`: what happens to people meanwhile
// - `settings.ts`: how clinics differ; `beginnings.ts`: what has happened before
// - `ways….test.ts`: different ways that must lead to the same sheet. `phrases.ts` has what many ways share
import { beginnings } from "./beginnings";
import { Clinic } from "./clinic";
import { wrongIn } from "./laws";
import { chooseBy, NotThere, numbersFrom } from "./luck";
import { teams, type Worker } from "./people";
import { settings } from "./settings";

/** Something that is done on a day. It answers a line that tells it. */
type Act = (clinic: Clinic) => Promise<string | undefined>;

export interface Fault {
  wrong: string;
  /** what was done, the last line being the one after which it was wrong */
  story: string[];
}

/** Faults of one kind differ in numbers and ids alone. */
export const kindOf = (wrong: string): string => wrong.replaceAll(/[\da-f]{32}|[\d.]+/g, "0");

/** Tells everything that is done, and where steps end early. */
const talks = !!process.env.ROAM_TALK;

/** Nobody can do what his screen doesn't offer: there, his step ends. */
function endStep(error: unknown): void {
  if (!(error instanceof NotThere)) throw error;
  if (talks) console.log(error.message);
}

const lineOf =
  (line: string): Act =>
  async (clinic) => {
    await clinic.tell(line).catch(endStep);
    return line;
  };

/** Each step has its own luck, so it stays the same in a shorter day. */
const stepOf =
  ({ name, steps }: Worker, step: string, luck: number): Act =>
  async (clinic) => {
    const phone = await clinic.phoneOf(name);
    phone.done = [];
    phone.pick = chooseBy(numbersFrom(luck));
    const does = steps[step]!;
    const wrong = await (typeof does === "string" ? phone.follow(does) : does(phone)).catch(endStep);
    if (typeof wrong === "string") clinic.noticed.push(`${step}: ${wrong}`);
    // whoever sees that a page couldn't be loaded tries again
    if (!phone.connection.isBad) await phone.follow("点击刷新?");
    return phone.told;
  };

/** A day of one of the teams, of which only these people work. */
export function rollDay(seed: number, length: number, people = [""]): Act[] {
  const random = numbersFrom(seed);
  const pick = chooseBy(random);
  const working = teams.map((team) => team.filter(({ name }) => people.some((person) => name.startsWith(person))));
  const team = pick(working.filter((some) => some.length > 0));
  const rules = Object.keys(settings).filter(() => random() < 0.1);
  const earlier = beginnings.filter(
    (story) => random() < 0.3 && team.some(({ name }) => story.at(-1)!.startsWith(name)),
  );
  const steps = Array.from({ length }, () => {
    const worker = pick(team);
    return stepOf(worker, pick(Object.keys(worker.steps)), Math.floor(random() * 2 ** 31));
  });
  return [...[...rules, ...earlier.flat()].map(lineOf), ...steps];
}

/** Lives through the day until something is wrong, other than faults of the known kinds. */
export async function live(day: Act[], known: ReadonlySet<string> = new Set()): Promise<Fault | undefined> {
  const clinic = new Clinic();
  const story: string[] = [];
  try {
    for (const act of day) {
      const line = await act(clinic);
      if (line) story.push(line);
      const wrong = wrongIn(clinic).find((one) => !known.has(kindOf(one)));
      if (wrong) return { wrong, story };
    }
    if (talks) console.log(story.join("\n"));
    return undefined;
  } finally {
    clinic.close();
  }
}

/** Leaves out halves, quarters and at last single acts, as long as the same is wrong in the end. */
export async function shorten(day: Act[], fault: Fault, known?: ReadonlySet<string>): Promise<Fault> {
  let [shortest, best] = [day, fault];
  for (let size = day.length; size > 1; ) {
    size = Math.ceil(size / 2);
    for (let from = 0; from < shortest.length; ) {
      const fewer = shortest.toSpliced(from, size);
      const same = await live(fewer, known);
      if (same && kindOf(same.wrong) === kindOf(fault.wrong)) [shortest, best] = [fewer, same];
      else from += size;
    }
  }
  return best;
}
