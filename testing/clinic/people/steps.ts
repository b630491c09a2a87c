import type { Choose } from "../luck";
import type { Phone } from "../phone";

/** What a step has at hand. */
export interface Hands {
  phone: Phone;
  /** one of the list, by the step's own luck; the step ends if it is empty */
  pick: Choose;
  /** see `Phone.follow`; what the way leaves open is picked */
  follow(way: string): Promise<void>;
}

/**
 * Goes on from whatever is on the screen. If it has tried something that must work, it may answer what went wrong. Such a
 * step often begins with `phone.calm()`.
 */
type Step = (hands: Hands) => Promise<unknown>;

/** What somebody does at times, by name. Most steps are just a way to follow. */
export type Steps = Record<string, string | Step>;

/**
 * For steps on a page with this name: they go on with the one that is open if they can. If not, the entrance leads to one,
 * and to another one if it doesn't offer what the step begins with.
 */
export const at =
  (page: string, entrance: string) =>
  (way?: string): Step =>
  async ({ phone, follow }) => {
    const [first = "*"] = way?.split(" → ").filter((part) => !part.endsWith("?")) ?? [];
    const isOffered = () => phone.meant(first).length > 0;
    if (phone.pageName !== page || !isOffered()) await follow(entrance);
    for (let more = 3; more > 0 && !isOffered(); more--) await follow(entrance);
    if (way) await follow(way);
  };
