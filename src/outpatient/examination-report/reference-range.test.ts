/*
 * Checks the written range and the arrow together, since both are read from the same reference
 * text.
 */
import { expect, test } from "vitest";
import { calRange, hintOf } from "./reference-range";

// Two results show the parsing: 1,018.6 loses its comma and is above 10, while 10-20 is read as 10
// and -20, two numbers, and gets no arrow.
test.each([
  ['{"min":3.5,"max":9.5}', "3.5 ~ 9.5", "11.2", "↑"],
  ['{"min":"3.5","max":"9.5"}', "3.5 ~ 9.5", "3.5", undefined],
  ['{"min":3.5}', ">3.5", "<1", "↓"],
  ['{"min":0,"max":10}', "<10", "1,018.6", "↑"],
  ['{"min":"0","max":"5"}', "0 ~ 5", "6.1.2", undefined],
  ['{"min":-3,"max":3}', "-3 ~ 3", "-4.2", "↓"],
  ['{"min":3,"max":5}', "3 ~ 5", "10-20", undefined],
  ['{"min":"少量","max":"大量"}', "", "12", undefined],
  ["阴性", "阴性", "阳性", undefined],
  ["5", "5", "6", undefined],
  [undefined, "", "6", undefined],
  [{ min: 3 } as unknown as string, "", "6", undefined],
])("the reference %j reads %j, and the result %s is marked %s", (reference, text, value, hint) => {
  expect(calRange({ ref: reference })).toBe(text);
  expect(hintOf(value, reference)).toBe(hint);
});
