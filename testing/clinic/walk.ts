import type { PersonKey } from "@service/world/people/example-people";
import { Clinic } from "./clinic";
import { laws } from "./laws";
import { desks } from "./people";
import { NotThere, type Phone } from "./phone";
import { picks } from "./picks";

/** Tells everything that is done, and where steps get stuck. */
const talks = !!process.env.ROAM_TALK;

/** What a step has at hand. */
export interface Hands {
  phone: Phone;
  /** one of the list, by the step's own luck; a step that can't go on ends */
  pick<T>(list: readonly T[]): T;
}

/** What a person does at times, by name. A step goes on from whatever is on his screen. */
export type Steps = Record<string, (hands: Hands) => Promise<void>>;

/** Answers what is wrong in the clinic, or nothing. */
export type Law = (clinic: Clinic) => string | undefined | Promise<string | undefined>;

interface Step {
  person: PersonKey;
  name: string;
  luck: number;
}

export interface Fault {
  /** the law that was broken */
  law: string;
  /** what was done, the last step being the one that broke it */
  story: string[];
}

/** Rolls what happens on one day. */
export function rollDay(seed: number, length: number): Step[] {
  const random = picks(seed);
  const one = <T>(list: readonly T[]): T => list[Math.floor(random() * list.length)]!;
  const people = Object.keys(desks) as PersonKey[];
  return Array.from({ length }, () => {
    const person = one(people);
    return { person, name: one(Object.keys(desks[person]!)), luck: Math.floor(random() * 2 ** 31) };
  });
}

/** Lives through the day until a law is broken. Faults in `known` don't count. */
export async function live(steps: Step[], known: ReadonlySet<string> = new Set()): Promise<Fault | undefined> {
  const clinic = new Clinic(picks(1));
  const story: string[] = [];
  try {
    for (const { person, name, luck } of steps) {
      const phone = await clinic.phoneOf(person);
      phone.done = [];
      const random = picks(luck);
      const pick = <T>(list: readonly T[]): T => {
        if (list.length === 0) throw new NotThere("nothing to pick");
        return list[Math.floor(random() * list.length)]!;
      };
      try {
        await desks[person]![name]!({ phone, pick });
      } catch (error) {
        if (!(error instanceof NotThere)) throw error;
        if (talks) console.log(`${person} ${name}: ${error.message} on ${phone.page}: ${phone.texts.join("|")}`);
      }
      if (phone.done.length === 0) continue;
      story.push(`${person} ${name}: ${phone.done.join(" → ")}`);
      for (const [law, check] of Object.entries(laws)) {
        const fault = await check(clinic);
        if (fault && !known.has(law)) return { law: `${law}: ${fault}`, story };
      }
    }
    if (talks) console.log(story.join("\n"));
    return undefined;
  } finally {
    clinic.close();
  }
}

/** Leaves out halves, quarters and at last single steps as long as the same law is broken. */
export async function shorten(steps: Step[], fault: Fault, known?: ReadonlySet<string>): Promise<Fault> {
  let [best, shortest] = [fault, steps.slice(0)];
  const lawOf = ({ law }: Fault) => law.split(":")[0];
  for (let size = Math.ceil(shortest.length / 2); size >= 1; size = size === 1 ? 0 : Math.ceil(size / 2)) {
    for (let from = 0; from < shortest.length; ) {
      const fewer = shortest.toSpliced(from, size);
      const same = await live(fewer, known);
      if (same && lawOf(same) === lawOf(fault)) [best, shortest] = [same, fewer];
      else from += size;
    }
  }
  return best;
}
