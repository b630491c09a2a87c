import { expect } from "vitest";
import { page, userEvent } from "vitest/browser";
import { clock } from "./afternoon";
import { drawn, isAtRest } from "./at-rest";
import { labelled, pause } from "./draw";

/**
 * Until nothing moves any more. The client counts taps that follow each other more quickly as one: its clock goes on, and
 * nobody waits.
 */
export async function quiet(): Promise<void> {
  await drawn();
  await expect.poll(isAtRest, { interval: 10 }).toBe(true);
  clock.lead += 320;
}

/** Taps the text on the screen. */
export async function tap(text: string): Promise<void> {
  const target = page.getByText(text, { exact: true });
  // what is only on its way in could carry the tap off
  await expect.element(target).toBeInTheDocument();
  await quiet();
  await target.click();
}

const press = (x: number, y: number) => page.elementLocator(document.body).click({ position: { x, y }, force: true });

/** Taps what carries the label, once it stands still on the screen. */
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
  // by its place: a locator finds an element anew, perhaps its like beside the screen, and scrolls to it
  await press(box.x + box.width / 2, box.y + box.height / 2);
}

/** Taps the point of the screen. */
export async function tapAt(x: number, y: number): Promise<void> {
  await quiet();
  await press(x, y);
}

let lastBack = Number.NEGATIVE_INFINITY;

/** Presses the system's back. The host counts quick presses as one, by a clock that nobody can move. */
export async function goBack(): Promise<void> {
  await quiet();
  await pause(lastBack + 320 - performance.now());
  await userEvent.keyboard("{Escape}");
  lastBack = performance.now();
}

/** Presses it twice, too quickly for any machine to make two of it. */
export async function goBackTwiceAtOnce(): Promise<void> {
  await quiet();
  await pause(lastBack + 320 - performance.now());
  for (let press = 0; press < 2; press++) window.dispatchEvent(new KeyboardEvent("keydown", { key: "Escape" }));
  lastBack = performance.now();
}
