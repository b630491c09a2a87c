// The clinic that lives by itself: `rollDay` rolls what people do on a day, `live` lets them do it on their phones and looks
// after each line for what is wrong, `shorten` finds the few lines that lead there.
//
// `people.ts` says what people do, `settings.ts` how clinics differ, `laws.ts` what must always be so: add to these lists what
// you want to be tried. `Phone.follow` explains the words. `ways….test.ts` compare different ways that must lead to one sheet.
import { Clinic } from "./clinic";
import { wrongIn } from "./laws";
import { chooseBy, numbersFrom } from "./luck";
import { beginnings, everybody, teams } from "./people";
import { settings } from "./settings";

/** A line for `Clinic.tell`. Each has its own luck, so it stays the same in a shorter day. */
interface Act {
  line: string;
  luck?: number;
}

export interface Fault {
  wrong: string;
  /** what was done, the last line being the one after which it was wrong */
  story: string[];
}

/** Faults of one kind differ in numbers and ids alone. */
export const kindOf = (wrong: string): string => wrong.replaceAll(/[\da-f]{32}|[\d.]+/g, "0");

/** A day of one of the teams, of which only these people work. */
export function rollDay(seed: number, length: number, people = [""]): Act[] {
  const random = numbersFrom(seed);
  const pick = chooseBy(random);
  const isWorking = (name: string) => people.some((person) => name.startsWith(person));
  const working = teams.map((team) => Object.entries(team).filter(([name]) => isWorking(name)));
  const team = pick(working.filter((some) => some.length > 0));
  const before = [
    ...Object.keys(settings).filter(() => random() < 0.1),
    ...beginnings.filter((line) => random() < 0.3 && team.some(([name]) => line.startsWith(name))),
  ];
  const steps = Array.from({ length }, () => {
    const [name, desks] = pick(team);
    const ways = desks.flat();
    const way = pick(pick([ways, ways, ways, ["again"], everybody]));
    return { line: `${name} goes on: ${way}`, luck: 1 + Math.floor(random() * 2 ** 31) };
  });
  return [...before.map((line) => ({ line })), ...steps];
}

/** Lives through the day until something is wrong, other than faults of the known kinds. */
export async function live(day: Act[], known: ReadonlySet<string> = new Set()): Promise<Fault | undefined> {
  const clinic = new Clinic();
  const story: string[] = [];
  try {
    for (const { line, luck } of day) {
      const phone = await clinic.tell(line, luck);
      if (phone?.done.length !== 0) story.push(phone?.told ?? line);
      const wrong = wrongIn(clinic).find((one) => !known.has(kindOf(one)));
      if (wrong) return { wrong, story };
    }
    if (process.env.ROAM_TALK) console.log(story.join("\n"));
    return undefined;
  } finally {
    clinic.close();
  }
}

/** Leaves out halves, quarters and at last single lines, as long as the same is wrong in the end. */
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
