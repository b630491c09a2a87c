/** What the person looked for isn't on the screen, so his step ends here. */
export class NotThere extends Error {}

/** Chooses one of a list. */
export type Choose = <T>(list: readonly T[]) => T;

export const chooseBy =
  (random: () => number): Choose =>
  (list) => {
    if (list.length === 0) throw new NotThere("there is nothing to choose");
    return list[Math.floor(random() * list.length)]!;
  };

/** Random numbers from 0 to 1 that depend on the seed alone. */
export function numbersFrom(seed: number): () => number {
  let state = seed;
  return () => {
    state = (state + 0x6d2b79f5) | 0;
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state);
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed;
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32;
  };
}
