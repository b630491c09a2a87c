import { Clinic } from "./clinic";
import { laws } from "./laws";
import { places, type Worker } from "./people";
import { NotThere } from "./phone";
import { chooseBy, picks } from "./picks";
import { settings } from "./settings";

/** Tells everything that is done, and where steps get stuck. */
const talks = !!process.env.ROAM_TALK;

/** Answers what is wrong in the clinic, or nothing. */
export type Law = (clinic: Clinic) => string | undefined;

/** Faults of one kind differ in amounts and numbers alone. */
export const kindOf = ({ law, what }: Pick<Fault, "law" | "what">): string =>
  `${law}: ${what.replaceAll(/[\d.]+/g, "0")}`;

export interface Fault {
  /** the law that was broken, or the step that must work */
  law: string;
  what: string;
  /** what was done, the last act being the one that broke it */
  story: string[];
}

/** Something that happens: answers what was done, and what went wrong. */
type Act = (clinic: Clinic) => Promise<{ done: string; fault?: Pick<Fault, "law" | "what"> }>;

function act({ name, person, steps }: Worker, step: string, luck: number): Act {
  return async (clinic) => {
    const phone = await clinic.phoneOf(name, person);
    phone.done = [];
    phone.connection.disturbed = undefined;
    const pick = chooseBy(picks(luck));
    const follow = (story: string) => phone.follow(story, pick);
    let what: unknown;
    try {
      const does = steps[step]!;
      what = await (typeof does === "string" ? follow(does) : does({ phone, pick, follow }));
    } catch (error) {
      if (!(error instanceof NotThere)) throw error;
      if (talks) console.log(`${name} ${step}: ${error.message} on ${phone.page}: ${phone.texts.join("|")}`);
    }
    // whoever sees that a page couldn't be loaded tries again
    if (!phone.connection.isBad) await phone.follow("点击刷新?");
    const done = phone.done.length > 0 ? `${name} ${step}: ${phone.done.join(" → ")}` : "";
    return { done, ...(typeof what === "string" && { fault: { law: step, what } }) };
  };
}

/** Rolls the settings of a clinic, and what these people do there on one day. */
export function rollDay(seed: number, length: number, people?: readonly string[]): Act[] {
  const random = picks(seed);
  const one = chooseBy(random);
  const staff = one(
    places.map((all) => all.filter(({ person }) => !people || people.includes(person))).filter(({ length }) => length),
  );
  const changed = Object.entries(settings).filter(() => random() < 0.1);
  return [
    ...changed.map(
      ([done, change]): Act =>
        async (clinic) => {
          change(clinic);
          return { done };
        },
    ),
    ...Array.from({ length }, () => {
      const worker = one(staff);
      return act(worker, one(Object.keys(worker.steps)), Math.floor(random() * 2 ** 31));
    }),
  ];
}

/** Lives through the day until a law is broken that isn't muted. */
export async function live(day: Act[], muted: ReadonlySet<string> = new Set()): Promise<Fault | undefined> {
  const clinic = new Clinic(picks(1));
  const story: string[] = [];
  try {
    for (const happens of day) {
      const { done, fault } = await happens(clinic);
      if (done) story.push(done);
      const faults = fault ? [fault] : [];
      for (const [law, check] of Object.entries(laws)) {
        const what = check(clinic);
        if (what) faults.push({ law, what });
      }
      const news = faults.find((one) => !muted.has(kindOf(one)));
      if (news) return { ...news, story };
    }
    if (talks) console.log(story.join("\n"));
    return undefined;
  } finally {
    clinic.close();
  }
}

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
