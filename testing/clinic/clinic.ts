// before the clock is faked: calculated days are plain dates again
import "@/common-base-module/extensions";
import { createService, type Service } from "@service/app";
import type { PersonKey } from "@service/world/people/example-people";
import { vi } from "vitest";
import { Phone } from "./phone";

const saturday = Date.parse("2026-12-26T15:00:00+08:00");

/** A day in the example clinics. The same seed gives the same ids, and so the same day. */
export class Clinic {
  /** what the service has failed to answer */
  readonly failures: string[] = [];
  private readonly phones = new Map<string, Phone>();
  readonly service: Service;
  /** other answers than the service's, by the end of the path */
  readonly replies = new Map<string, object>();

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
    const service = createService({
      passwordKey: "test",
      examplePassword: "example",
      log: (line) => / failed: |^No area/.test(line) && this.failures.push(line),
    });
    const fetch = async (request: Request) => {
      const other = [...this.replies].find(([path]) => new URL(request.url).pathname.endsWith(path));
      return other ? Response.json({ data: other[1] }) : service.fetch(request);
    };
    this.service = { ...service, fetch };
  }

  /** The phone with this name. Its owner signs in when he first uses it. */
  async phoneOf(name: string, owner: PersonKey): Promise<Phone> {
    const phone = this.phones.get(name) ?? (await Phone.open(this.service, owner));
    this.phones.set(name, phone);
    return phone;
  }

  get openPhones(): Phone[] {
    return [...this.phones.values()];
  }

  close(): void {
    for (const phone of this.openPhones) phone.switchOff();
    vi.clearAllTimers();
    vi.useRealTimers();
    vi.restoreAllMocks();
  }
}
