import { Toast } from "@/base-ui/toast/toast";
import { StringUtils } from "./string-utils";

const oldestAge = 150;

/** Weights of the first 17 digits, and the check characters by the remainder of the weighted sum (GB 11643-1999). */
const checkWeights = [7, 9, 10, 5, 8, 4, 2, 1, 6, 3, 7, 9, 10, 5, 8, 4, 2];
const checkCharacters = "10X98765432";

export class ValidatorUtils {
  /** Tells the user if the number is wrong. */
  static validatePhoneNumber(mobile: string | null | undefined, allowEmpty = false, countryCode?: string): boolean {
    if (!mobile && allowEmpty) return true;
    if (mobile && StringUtils.validateMobile(mobile, countryCode)) return true;
    void Toast.show(mobile ? "请输入正确的手机号" : "请输入手机号", { warning: true });
    return false;
  }

  /** Doesn't test the check character: if that is mistyped, the birthday is still right. */
  static getBirthWithIdCard(idCard: string | null | undefined): Date | undefined {
    return idCard ? birthdayOf(idCard) : undefined;
  }

  static isCardNo(card: string | null | undefined): boolean {
    return !!card && isCardNo(card);
  }
}

export function isCardNo(card: string): boolean {
  return /^(?:\d{15}|\d{17}[\dXx])$/.test(card);
}

/**
 * `birthday` is the date made from the other three. It differs from them if the day doesn't exist, such as 30 February.
 */
export function verifyBirthday(year: number, month: number, day: number, birthday: Date): boolean {
  const isRealDay = birthday.getFullYear() === year && birthday.getMonth() + 1 === month && birthday.getDate() === day;
  const age = new Date().getFullYear() - year;
  return isRealDay && age >= 0 && age <= oldestAge;
}

export function checkBirthday(card: string): boolean {
  return birthdayOf(card) !== undefined;
}

export function checkParity(card: string): boolean {
  const number = changeFivteenToEighteen(card);
  return /^\d{17}.$/.test(number) && checkCharacterOf(number) === number[17]!.toUpperCase();
}

/** Turns an old 15-digit card number into one of 18 digits, by adding the century and the check character. */
export function changeFivteenToEighteen(card: string): string {
  if (card.length !== 15) return card;
  const number = `${card.slice(0, 6)}19${card.slice(6)}`;
  return number + checkCharacterOf(number);
}

function checkCharacterOf(number: string): string {
  const sum = checkWeights.reduce((total, weight, index) => total + weight * Number(number[index]), 0);
  return checkCharacters[sum % 11] ?? "";
}

function birthdayOf(card: string): Date | undefined {
  if (!isCardNo(card)) return undefined;
  const digits = card.length === 15 ? `19${card.slice(6, 12)}` : card.slice(6, 14);
  const year = Number(digits.slice(0, 4));
  const month = Number(digits.slice(4, 6));
  const day = Number(digits.slice(6));
  const birthday = new Date(year, month - 1, day);
  return verifyBirthday(year, month, day, birthday) ? birthday : undefined;
}
