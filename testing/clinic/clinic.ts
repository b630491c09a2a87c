import { createService } from "@service/app";
import type { PersonKey } from "@service/world/people/example-people";
import { vi } from "vitest";
import { Phone } from "./phone";

const saturday = Date.parse("2026-12-26T15:00:00+08:00");

/** A day in the example clinics. The same seed gives the same ids, and so the same day. */
export class Clinic {
  /** what the service has failed to answer */
  readonly failures: string[] = [];
  private readonly phones = new Map<PersonKey, Phone>();
  readonly service;

  constructor(random: () => number) {
    vi.useFakeTimers({
      now: saturday,
      toFake: ["setTimeout", "clearTimeout", "setInterval", "clearInterval", "Date"],
    });
    vi.spyOn(Math, "random").mockImplementation(random);
    vi.spyOn(crypto, "getRandomValues").mockImplementation((bytes) => {
      const view = new Uint8Array((bytes as Uint8Array).buffer);
      for (const place of view.keys()) view[place] = random() * 256;
      return bytes;
    });
    this.service = createService({
      passwordKey: "test",
      examplePassword: "example",
      log: (line) => / failed: |^No area/.test(line) && this.failures.push(line),
    });
  }

  /** The person's phone. He signs in when he first acts. */
  async phoneOf(person: PersonKey): Promise<Phone> {
    const phone = this.phones.get(person) ?? (await Phone.open(this.service, person));
    this.phones.set(person, phone);
    return phone;
  }

  get openPhones(): Phone[] {
    return [...this.phones.values()];
  }

  close(): void {
    for (const phone of this.openPhones) phone.close();
    vi.clearAllTimers();
    vi.useRealTimers();
    vi.restoreAllMocks();
  }
}
