import { expect } from "vitest";
import { page, userEvent } from "vitest/browser";
import { labelled, pause } from "./draw";

/** The client counts taps, and back presses, that follow each other more quickly as one. */
const quiet = () => pause(320);

/** Taps the text on the screen. */
export async function tap(text: string): Promise<void> {
  await quiet();
  await page.getByText(text, { exact: true }).click();
}

/** Taps what carries the label, once it stands on the screen: the browser would scroll its surroundings to reach it sooner. */
export async function tapLabel(label: string): Promise<void> {
  await quiet();
  await expect.poll(() => labelled(label).getBoundingClientRect().bottom).toBeLessThanOrEqual(innerHeight);
  await page.elementLocator(labelled(label)).click();
}

/** Taps the point of the screen. */
export async function tapAt(x: number, y: number): Promise<void> {
  await quiet();
  await page.elementLocator(document.body).click({ position: { x, y }, force: true });
}

/** Presses the system's back. */
export async function goBack(): Promise<void> {
  await quiet();
  await userEvent.keyboard("{Escape}");
}
