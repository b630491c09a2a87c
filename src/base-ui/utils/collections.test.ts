/*
 * Checks by which key the map and the set tell their members apart, and how versions of different
 * lengths compare.
 */
import { expect, test } from "vitest";
import { KivMap, KivSet } from "./collections";
import { Version } from "./version";

/**
 * Gives a new object each time, so two records with the same id can match only through
 * `compareKey`.
 */
const record = (id: string) => ({ id, compareKey: () => id });

test("copies of a record count as the same key", () => {
  const map = new KivMap([[record("a"), 1]]);
  // The second "a" replaces the value 1 but keeps the first place, hence size 2 and the order a,
  // b.
  map.set(record("b"), 2).set(record("a"), 3);
  expect(map.size).toBe(2);
  expect(map.get(record("a"))).toBe(3);
  expect(map.keys().map((key) => key.id)).toEqual(["a", "b"]);
  expect(map.delete(record("a"))).toBe(true);
  expect(map.has(record("a"))).toBe(false);
});

test("keys without `compareKey` are compared by identity", () => {
  const key = { id: "a" };
  const map = new KivMap<object | null, number>([[key, 1]]).set(null, 2);
  expect([map.get(key), map.get({ id: "a" }), map.get(null)]).toEqual([1, undefined, 2]);
});

test("a set compares its members by the key function", () => {
  const set = new KivSet([{ id: 1 }], (member) => member.id).add({ id: 1 }).add({ id: 2 });
  expect(set.values()).toEqual([{ id: 1 }, { id: 2 }]);
  set.delete({ id: 1 });
  expect(set.has({ id: 1 })).toBe(false);
  // Without a key function members count by identity, so two equal-looking objects both stay.
  expect(new KivSet([{ id: 1 }]).add({ id: 1 }).size).toBe(2);
});

// Parts compare as numbers, not as text: 0100 is 100 and beats 99, and 10 beats 9. Missing parts
// count as 0, so an empty version is below 0.0.0.1.
test.each([
  ["2.5.2.0100", "2.5.2.99", 1],
  ["1.6", "1.6.0.0", 0],
  ["2.4.0", "2.4.0.0000", 0],
  ["2.10.0", "2.9.9.9999", 1],
  ["", "0.0.0.1", -1],
])("version %s against %s", (version, other, sign) => {
  expect(Math.sign(new Version(version).compareTo(new Version(other)))).toBe(sign);
});
