import type { Choose } from "../luck";
import type { Phone } from "../phone";

/** What a step has at hand. */
export interface Hands {
  phone: Phone;
  /** one of the list, by the step's own luck; the step ends if it is empty */
  pick: Choose;
  /** does what a story tells, see `Phone.follow`; what it leaves open is picked */
  follow(story: string): Promise<void>;
}

/**
 * Goes on from whatever is on the screen. If it has tried something that must work, it may answer what went wrong. Such a
 * step often begins with `phone.calm()`.
 */
type Step = (hands: Hands) => Promise<unknown>;

/** What somebody does at times, by name. Most steps are just a story. */
export type Steps = Record<string, string | Step>;

/**
 * For steps on a page with this name: they go on with the one that is open if they can. If not, the way leads to one, and
 * to another one if it doesn't offer what the step begins with.
 */
export const at =
  (page: string, way: string) =>
  (story?: string): Step =>
  async ({ phone, follow }) => {
    const [first = "*"] = story?.split(" → ").filter((part) => !part.endsWith("?")) ?? [];
    const isOffered = () => phone.meant(first).length > 0;
    if (phone.page !== page || !isOffered()) await follow(way);
    for (let more = 3; more > 0 && !isOffered(); more--) await follow(way);
    if (story) await follow(story);
  };
