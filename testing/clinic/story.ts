import { expect } from "vitest";
import { Clinic } from "./clinic";
import type { Phone } from "./phone";
import type { Setting } from "./settings";

/** What the last phone shows after the story, or what `look` sees on it. `Clinic.tell` explains the lines. */
export async function after(story: (string | Setting)[], look = (phone: Phone) => phone.sheet): Promise<string[]> {
  const clinic = new Clinic();
  let phone: Phone | undefined;
  try {
    for (const line of story) {
      if (typeof line === "string") phone = (await clinic.tell(line)) ?? phone;
      else line(clinic);
    }
    return look(phone!);
  } finally {
    clinic.close();
  }
}

/** A test: whichever way people go, they must come to the same sheet. */
export const sameSheet = (detour: (string | Setting)[], direct: (string | Setting)[]) => async (): Promise<void> =>
  expect(await after(detour)).toEqual(await after(direct));
