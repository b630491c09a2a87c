/*
 * Times how long the app takes to answer a tap or a key. Both functions measure within the page,
 * from the event to the frame after the change, so delays between the script and the browser stay
 * out of the result.
 */
import type { Locator } from "playwright";
import type { Phone } from "./phone";

/** Taps a text and returns the milliseconds until the expected element is visible. */
export function tapUntil(phone: Phone, text: string, selector: string, expected = ""): Promise<number> {
  return phone.page.evaluate(
    ([text, selector, expected]) =>
      new Promise<number>((resolve) => {
        // The last match is taken, because a page opened later can show the same text as one below
        // it.
        const target = [...document.querySelectorAll<HTMLElement>(".host-text")].findLast(
          (e) => e.textContent === text,
        );
        const start = performance.now();
        target!.click();
        // Without an expected text, any element of the selector is enough. Otherwise its whole
        // text has to be equal.
        const isThere = () =>
          [...document.querySelectorAll(selector!)].some((e) => !expected || e.textContent === expected);
        const look = () => {
          // Looks once per frame. When the element is there, it waits for another frame and a
          // timeout, so that drawing is included.
          if (!isThere()) return requestAnimationFrame(look);
          return requestAnimationFrame(() => setTimeout(() => resolve(performance.now() - start)));
        };
        look();
      }),
    [text, selector, expected],
  );
}

const rounds = 15;

/** Types into an input and returns the milliseconds until each character is visible. */
export async function keyTimes(phone: Phone, input: Locator): Promise<number[]> {
  await input.tap();
  await phone.page.waitForTimeout(500);
  await phone.page.evaluate(() => {
    const times: number[] = [];
    // `timeStamp` is the moment of the key event on the clock of `performance.now()`, so time
    // spent waiting for a busy page counts too.
    const onKey = ({ timeStamp }: Event) =>
      requestAnimationFrame(() => setTimeout(() => times.push(performance.now() - timeStamp)));
    addEventListener("keydown", onKey, true);
    // Kept on `window`, because the later call into the page can't reach the variables of this
    // one.
    Object.assign(window, { keyTimes: times, stopKeyTimes: () => removeEventListener("keydown", onKey, true) });
  });
  for (let round = 0; round < rounds; round++) {
    // Two keys in 15 rounds give 30 times and leave the input as it was.
    for (const key of ["2", "Backspace"]) {
      await phone.page.keyboard.press(key);
      await phone.page.waitForTimeout(100);
    }
  }
  return phone.page.evaluate(() => {
    const { keyTimes, stopKeyTimes } = window as unknown as { keyTimes: number[]; stopKeyTimes(): void };
    stopKeyTimes();
    return keyTimes;
  });
}
