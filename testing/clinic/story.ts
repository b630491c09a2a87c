import { expect } from "vitest";
import { Clinic } from "./clinic";
import type { Phone } from "./phone";

/** What the last phone shows after the story, or what `look` sees on it. `Clinic.tell` explains the lines. */
export async function after(story: string[], look = (phone: Phone) => phone.sheet): Promise<string[]> {
  const clinic = new Clinic();
  let phone: Phone | undefined;
  try {
    for (const line of story) phone = (await clinic.tell(line)) ?? phone;
    return look(phone!);
  } finally {
    clinic.close();
  }
}

/** For `test.each`: both stories must lead to the same sheet. */
export async function areTheSame(_: string, detour: string[], direct: string[]): Promise<void> {
  expect(await after(detour)).toEqual(await after(direct));
}
