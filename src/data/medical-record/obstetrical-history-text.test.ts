/*
 * Pins the conversion between history texts and entries in both directions: reading a text and
 * writing it again must give the same characters.
 */
import { expect, test } from "vitest";
import { obstetricalHistoryText, readObstetricalHistory } from "./obstetrical-history-text";

const pregnant = { type: "pregnant", pregnantCount: 2, birthCount: 0 } as const;

// Without a pregnancy count, the space before "产1" remains; reading accepts it and writing
// restores it.
test.each([
  ["已婚，孕2 产0，量少", ["已婚", pregnant, "量少"]],
  ["量少， 产1", ["量少", { type: "pregnant", birthCount: 1 }]],
  [
    "初潮年龄:13，行经天数:5~7，月经周期:28，末次月经日期:2024-05-01，绝经年龄:50",
    [
      {
        type: "menstruation",
        menophaniaAge: 13,
        menstruationDays: [5, 7],
        menstrualCycle: [28],
        menopauseDate: "2024-05-01",
        menopauseAge: 50,
      },
    ],
  ],
  // two entries, and values that aren't numbers
  [
    "月经周期:30，初潮年龄:12，行经天数:不定，绝经年龄:0",
    [
      { type: "menstruation", menstrualCycle: [30] },
      { type: "menstruation", menophaniaAge: 12 },
      "行经天数:不定",
      "绝经年龄:0",
    ],
  ],
  ["", []],
])("%j is read as its entries, and they are written as that text", (text, entries) => {
  expect(readObstetricalHistory(text)).toEqual(entries);
  expect(obstetricalHistoryText(readObstetricalHistory(text))).toBe(text);
});

test("a range with only one end is shown as that number", () => {
  const days = (menstruationDays: unknown) => [{ type: "menstruation", menstruationDays } as const] as never;
  // Missing ends are filtered out and a set merges equal ones, so [undefined, 5] and [5, 5] both
  // give 5. An empty range leaves no part at all.
  expect([[undefined, 5], [5], [5, 5], []].map((range) => obstetricalHistoryText(days(range)))).toEqual([
    ...Array(3).fill("行经天数:5"),
    "",
  ]);
});

test("counts that a doctor has typed can still be changed with the chips", () => {
  // This text doesn't survive a round trip: the entry is written as "孕2 产0", with a space and no
  // trailing comma.
  expect(readObstetricalHistory("孕2产0，")).toEqual([pregnant]);
});
