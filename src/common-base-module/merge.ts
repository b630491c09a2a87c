import { JsonMapper } from "./json-mapper";

/**
 * Copies the members of the sources. Unlike `Object.assign`, members that are null or undefined there don't overwrite
 * what the target has.
 */
export function assignPresent<T extends object>(target: T, ...sources: (Partial<T> | undefined)[]): T {
  for (const source of sources) {
    const present = Object.entries(source ?? {}).filter(([, value]) => value !== undefined && value !== null);
    Object.assign(target, Object.fromEntries(present));
  }
  return target;
}

/** Like `assignPresent`, but also merges nested records member by member. Lists are replaced whole. */
export function mergePresent<T extends object>(target: T, source: Partial<T>): T {
  for (const [name, value] of Object.entries(source)) {
    const own = (target as any)[name];
    if (isRecord(own) && isRecord(value)) mergePresent(own, value);
    else assignPresent(target, { [name]: value } as Partial<T>);
  }
  return target;
}

/** Whether others have changed a member that the user has changed too, so that only one of both can stay. */
export function isContested<T extends object>(stored: T, edited: T, opened: T): boolean {
  const names = Object.keys(stored) as (keyof T)[];
  return names.some(
    (name) => new Set([stored, edited, opened].map((one) => JSON.stringify(one[name] ?? ""))).size === 3,
  );
}

/** Members that mean nothing without each other, such as a number and its unit. `others` follow from what is `written`. */
export interface Whole<T> {
  written: readonly (keyof T)[];
  others?: readonly (keyof T)[];
}

/**
 * An edited record upon what others have stored since it was opened: only what its user has changed is his. Of pictures
 * that is each single one, since several people add them.
 */
export function onTopOf<T extends object>(
  stored: T,
  edited: T,
  opened: T,
  wholes: readonly Whole<NoInfer<T>>[] = [],
): T {
  const merged = JsonMapper.copy(edited);
  const isUnchanged = (name: keyof T) => JSON.stringify(edited[name]) === JSON.stringify(opened[name]);
  for (const name of Object.keys(stored) as (keyof T)[]) {
    const whole = wholes.find(({ written, others = [] }) => [...written, ...others].includes(name));
    const [theirs, mine, former] = [stored[name], edited[name], opened[name]];
    if ((whole?.written ?? [name]).every(isUnchanged)) merged[name] = theirs;
    else if (arePictures(theirs))
      merged[name] = picturesOnTopOf(theirs, (mine ?? []) as Picture[], (former ?? []) as Picture[]) as T[typeof name];
  }
  return merged;
}

/**
 * Whether a merged record has in this respect become what neither of both was. What was calculated from that, or agreed on
 * for it, doesn't hold any more.
 */
export const isMixed = <T>(merged: T, either: readonly T[], aspectOf: (one: T) => unknown): boolean =>
  !either.some((one) => JSON.stringify(aspectOf(one)) === JSON.stringify(aspectOf(merged)));

/** The same for what people write: where both have changed a text, both texts stay, and the user sees them. */
export function bothOnTopOf<T extends object>(stored: T, edited: T, opened: T): T {
  const merged = onTopOf(stored, edited, opened);
  for (const name of Object.keys(stored) as (keyof T)[]) {
    const [theirs, mine, former] = [stored, edited, opened].map((one) => JSON.stringify(one[name] ?? ""));
    if (theirs !== mine && theirs !== former && mine !== former && !arePictures(stored[name]))
      Object.assign(merged, { [name]: both(stored[name], edited[name], opened[name]) });
  }
  return merged;
}

function both(theirs: unknown, mine: unknown, former: unknown): unknown {
  if (Array.isArray(theirs) && Array.isArray(mine)) {
    const [known, kept, had] = [theirs, mine, Array.isArray(former) ? former : []].map(
      (list) => new Set(list.map((entry) => JSON.stringify(entry))),
    );
    const isLeft = (entry: unknown) => !had!.has(JSON.stringify(entry)) || kept!.has(JSON.stringify(entry));
    const isNew = (entry: unknown) => !had!.has(JSON.stringify(entry)) && !known!.has(JSON.stringify(entry));
    return [...theirs.filter(isLeft), ...mine.filter(isNew)];
  }
  // some members are records written as JSON, which two texts together aren't any more
  if (typeof theirs !== "string" || typeof mine !== "string" || /^[[{]/.test(mine || theirs)) return mine || theirs;
  if (mine.includes(theirs)) return mine;
  if (theirs.includes(mine)) return theirs;
  // what both have written on stands there once
  const [added, addedThere] = [mine, theirs].map((text) => addedTo(`${former ?? ""}`, text));
  return added && addedThere ? theirs + added : `${theirs}；${mine}`;
}

/** What was written behind a text. */
function addedTo(former: string, text: string): string {
  const added = former && text.startsWith(former) ? text.slice(former.length) : "";
  // not a word that has become another one
  return /^[\s,.;<、。，；]/.test(added) || /[\s,.;>、。，；]$/.test(former) ? added : "";
}

/**
 * The same for a list whose entries are changed one by one: `keyOf` tells which entries are the same one, `contentOf`
 * what a user changes of them.
 */
export function listOnTopOf<T>(
  stored: readonly T[],
  edited: readonly T[],
  opened: readonly T[],
  keyOf: (entry: T) => unknown,
  contentOf: (entry: T) => unknown = (entry) => entry,
): T[] {
  const textOf = (entry: T | undefined) => entry && JSON.stringify(contentOf(entry));
  return [...new Set([...stored, ...edited].map(keyOf))].flatMap((key) => {
    const [theirs, mine, former] = [stored, edited, opened].map((list) => list.find((entry) => keyOf(entry) === key));
    return (textOf(mine) === textOf(former) ? theirs : mine) ?? [];
  });
}

interface Picture {
  url?: string;
}
const urlOf = ({ url }: Picture) => url;

/** The same for pictures, which are known by their addresses. */
export const picturesOnTopOf = <T extends Picture>(stored: readonly T[], edited: readonly T[], opened: readonly T[]) =>
  listOnTopOf(stored, edited, opened, urlOf, urlOf);

const arePictures = (value: unknown): value is Picture[] => Array.isArray(value) && !!value[0]?.url;

const isRecord = (value: unknown): value is object =>
  typeof value === "object" && value !== null && !Array.isArray(value) && !(value instanceof Date);
