import { expect } from "vitest";
import { page, userEvent } from "vitest/browser";
import { clock } from "./afternoon";
import { drawn, isAtRest } from "./at-rest";
import { labelled, pause } from "./draw";

/**
 * Waits until nothing moves. Then sets the clock forward, because the client ignores a second tap that follows too
 * quickly.
 */
export async function quiet(): Promise<void> {
  await drawn();
  await expect.poll(isAtRest, { interval: 10 }).toBe(true);
  clock.lead += 320;
}

/** Taps the text on the screen. */
export async function tap(text: string): Promise<void> {
  const target = page.getByText(text, { exact: true });
  // waits until the text has stopped moving, so that the tap hits it
  await expect.element(target).toBeInTheDocument();
  await quiet();
  await target.click();
}

const press = (x: number, y: number) => page.elementLocator(document.body).click({ position: { x, y }, force: true });

/** Taps the element with a label, after it has stopped moving. */
export async function tapLabel(label: string): Promise<void> {
  await quiet();
  let box = new DOMRect();
  await expect
    .poll(() => {
      const last = box;
      box = labelled(label).getBoundingClientRect();
      return box.bottom <= innerHeight && box.x === last.x && box.y === last.y;
    })
    .toBe(true);
  // by position, because a locator might find another element with this label outside the screen and scroll to it
  await press(box.x + box.width / 2, box.y + box.height / 2);
}

/** Taps the point of the screen. */
export async function tapAt(x: number, y: number): Promise<void> {
  await quiet();
  await press(x, y);
}

let lastBack = Number.NEGATIVE_INFINITY;

/**
 * Presses the system's back button. Really waits before it, because the host ignores quick presses by a clock that
 * tests can't change.
 */
export async function goBack(): Promise<void> {
  await quiet();
  await pause(lastBack + 320 - performance.now());
  await userEvent.keyboard("{Escape}");
  lastBack = performance.now();
}

/** Presses the back button twice, quickly enough to count as one press. */
export async function goBackTwiceAtOnce(): Promise<void> {
  await quiet();
  await pause(lastBack + 320 - performance.now());
  for (let press = 0; press < 2; press++) window.dispatchEvent(new KeyboardEvent("keydown", { key: "Escape" }));
  lastBack = performance.now();
}
