import type { Phone } from "../phone";

/**
 * Goes on from whatever is on the phone. If it has tried something that must work, it may answer what went wrong. Such a step
 * often begins with `phone.calm()`.
 */
type Step = (phone: Phone) => Promise<unknown>;

/** What somebody does at times, by name. Most steps are just a way to follow, see `Phone.follow`. */
export type Steps = Record<string, string | Step>;

/**
 * For steps on a page with this name: they go on with the one that is open if they can. If not, the entrance leads to one,
 * and to another one if it doesn't offer what the step begins with.
 */
export const at =
  (page: string, entrance: string) =>
  (way?: string): Step =>
  async (phone) => {
    const [first = "*"] = way?.split(" → ").filter((part) => !part.endsWith("?")) ?? [];
    const isOffered = () => phone.meant(first).length > 0;
    if (phone.pageName !== page || !isOffered()) await phone.follow(entrance);
    for (let more = 3; more > 0 && !isOffered(); more--) await phone.follow(entrance);
    if (way) await phone.follow(way);
  };
