import { expect } from "vitest";
import { page, userEvent } from "vitest/browser";
import { labelled, pause } from "./draw";

/** The client counts taps, and back presses, that follow each other more quickly as one. */
export const quiet = () => pause(320);

/** Taps the text on the screen. */
export async function tap(text: string): Promise<void> {
  await quiet();
  await page.getByText(text, { exact: true }).click();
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

/** Presses the system's back. */
export async function goBack(): Promise<void> {
  await quiet();
  await userEvent.keyboard("{Escape}");
}
