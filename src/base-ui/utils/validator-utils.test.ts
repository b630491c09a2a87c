/*
 * Checks phone input and Chinese identity card numbers, with the toast replaced by a mock so that
 * the messages to the user can be counted. Card numbers go through the check character, the
 * extension from 15 to 18 digits and the birthday.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { changeFivteenToEighteen, checkBirthday, checkParity, ValidatorUtils } from "./validator-utils";

/**
 * Vitest moves vi.mock above the imports, so the mock function must be hoisted too, or the factory
 * would use it before it exists.
 */
const { show } = vi.hoisted(() => ({ show: vi.fn() }));
vi.mock("@/base-ui/toast/toast", () => ({ Toast: { show } }));

beforeEach(() => {
  show.mockReset();
});

test.each([
  ["", true, true, undefined],
  ["", false, false, "请输入手机号"],
  ["123", true, false, "请输入正确的手机号"],
  ["13812345678", false, true, undefined],
])("the phone number '%s', allowed empty: %s", (mobile, allowEmpty, valid, toast) => {
  expect(ValidatorUtils.validatePhoneNumber(mobile, allowEmpty)).toBe(valid);
  expect(show.mock.calls).toEqual(toast ? [[toast, { warning: true }]] : []);
});

test("the check character depends on every digit", () => {
  const card = "11010519491231002X"; // the example of the national standard
  expect([card, card.toLowerCase()].map(checkParity)).toEqual([true, true]);
  for (let index = 0; index < 17; index++) {
    // Raising a digit by one, or turning 9 into 0, shifts the weighted sum by an amount that 11
    // doesn't divide, so the remainder changes.
    const changed = card.slice(0, index) + ((Number(card[index]) + 1) % 10) + card.slice(index + 1);
    expect(checkParity(changed)).toBe(false);
  }
  expect(["11010519491231002", "1101051949123100AX", "", "abcdefghijklmno"].map(checkParity)).toEqual([
    false,
    false,
    false,
    false,
  ]);
});

test("an old 15-digit number is extended by the century and the check character", () => {
  expect(changeFivteenToEighteen("110105491231002")).toBe("11010519491231002X");
  expect(changeFivteenToEighteen("123")).toBe("123");
});

// Months count from 0 in Date, so 900215 is month 1. The year 1790 fails the age limit.
test.each([
  ["110105900215002", new Date(1990, 1, 15)],
  ["110105194912310021", new Date(1949, 11, 31)], // a wrong check character
  ["110105199013010021", undefined],
  ["110105199002300021", undefined],
  ["110105179002150021", undefined],
  ["1101051990021500", undefined],
  [undefined, undefined],
])("the birthday in %s", (card, birthday) => {
  expect(ValidatorUtils.getBirthWithIdCard(card)).toEqual(birthday);
  expect(!!card && checkBirthday(card)).toBe(birthday !== undefined);
});
