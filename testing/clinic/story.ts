import type { PersonKey } from "@service/world/people/example-people";
import { Clinic } from "./clinic";
import type { Phone } from "./phone";
import { picks } from "./picks";

/**
 * What the last phone shows after the story, or what `look` sees on it. Each line tells who does what: "cashier: 收费 →
 * 现金". He begins at his first page, unless his name is followed by "goes on". A number after the name means another phone of
 * his.
 */
export async function after(story: string[], look = (phone: Phone) => phone.sheet): Promise<string[]> {
  const clinic = new Clinic(picks(1));
  let shown: string[] = [];
  try {
    for (const line of story) {
      const [, person, goesOn, taps] = /^(\w+)( goes on)?: (.*)$/.exec(line)!;
      const phone = await clinic.phoneOf(person!, person!.replace(/\d$/, "") as PersonKey);
      if (!goesOn) await phone.home();
      // what a colleague did meanwhile may have ended this work
      await phone.follow(taps!).catch((error) => (goesOn ? undefined : Promise.reject(error)));
      shown = look(phone);
    }
    return shown;
  } finally {
    clinic.close();
  }
}
