// before the clock is faked: calculated days are plain dates again
import "@/common-base-module/extensions";
import { createService, type Service } from "@service/app";
import { vi } from "vitest";
import { chooseBy, NotThere, numbersFrom } from "./luck";
import { Phone } from "./phone";
import { settings } from "./settings";

const saturday = Date.parse("2026-12-26T15:00:00+08:00");

/** A tap makes all phones together call 50 times at most, so this many calls have no end. */
const endless = 300;

/** The example clinics on a Saturday: one service, one clock, and a phone for everybody who works. */
export class Clinic {
  readonly phones = new Map<string, Phone>();
  readonly service: Service;
  /** what went wrong, and wouldn't be seen in the end: whoever notices it adds it here */
  readonly noticed: string[] = [];
  /** the name in the entry that somebody has tapped last in a list, also of a goods */
  lastPatient: string | undefined;
  /** the calls since somebody last did something */
  private calls = 0;
  private unanswered = 0;

  constructor() {
    vi.useFakeTimers({
      now: saturday,
      toFake: ["setTimeout", "clearTimeout", "setInterval", "clearInterval", "Date"],
    });
    // the same ids each time
    const random = numbersFrom(1);
    vi.spyOn(Math, "random").mockImplementation(random);
    vi.spyOn(crypto, "getRandomValues").mockImplementation((bytes) => {
      (bytes as Uint8Array).set(Array.from({ length: bytes.byteLength }, () => random() * 256));
      return bytes;
    });
    this.service = createService({
      passwordKey: "test",
      examplePassword: "example",
      log: (line) => / failed: |^No area/.test(line) && this.noticed.push(line),
    });
  }

  /** Answers what a phone asks. Phones that would never stop get no answer any more. */
  async answer(request: Request): Promise<Response> {
    if (++this.calls > endless) {
      this.noticed.push(`phones never come to rest: ${request.url}`);
      return new Promise(() => {});
    }
    this.unanswered++;
    return this.service.fetch(request).finally(() => this.unanswered--);
  }

  /** Waits until no phone asks anything any more. The clock goes on by about a second. */
  async settle(): Promise<void> {
    this.calls = 0;
    for (let calm = 0; calm < 4; calm++) {
      const { calls } = this;
      do await new Promise(setImmediate);
      while (this.unanswered > 0);
      await vi.advanceTimersByTimeAsync(200);
      if (this.calls > calls) calm = 0;
    }
  }

  /** Patients take two seconds to answer a message. */
  async waitForPatients(): Promise<void> {
    await vi.advanceTimersByTimeAsync(2000);
    await this.settle();
  }

  /** Everybody puts his phone aside until the next morning. A phone that sleeps runs no timers. */
  async sleep(): Promise<void> {
    for (const phone of this.phones.values()) await phone.switchTo("Background");
    vi.setSystemTime(new Date().setHours(32, 0));
    for (const phone of this.phones.values()) await phone.switchTo("Foreground");
  }

  /** The phone with this name: the owner's, or "owner2" for another one of his. He signs in when he first uses it. */
  private async phoneOf(name: string): Promise<Phone> {
    const known = this.phones.get(name);
    if (known) return known;
    const phone = new Phone(this, name);
    this.phones.set(name, phone);
    await phone.signIn();
    return phone;
  }

  /**
   * One line of a story: who goes which way, such as "cashier: 收费 → 现金". He begins at his first page, unless his name is
   * followed by "goes on". Other lines name a setting. Answers whose phone it was.
   *
   * With luck, he chooses by it wherever the line may mean several things, and ends where something is missing.
   */
  async tell(line: string, luck?: number): Promise<Phone | undefined> {
    const [, name, goesOn, way] = /^(\w+)( goes on)?: (.*)$/s.exec(line) ?? [];
    if (!name) {
      if (!settings[line]) throw new Error(`There is no setting "${line}"`);
      settings[line](this);
      return undefined;
    }
    const phone = await this.phoneOf(name);
    phone.done = [];
    if (luck) phone.pick = chooseBy(numbersFrom(luck));
    await phone.follow(goesOn ? way! : `home → ${way}`).catch((error) => {
      if (!luck || !(error instanceof NotThere)) throw error;
      if (process.env.ROAM_TALK) console.log(error.message);
    });
    return phone;
  }

  close(): void {
    vi.clearAllTimers();
    vi.useRealTimers();
    // Vitest keeps them, and whatever they know of this clinic
    vi.resetAllMocks();
    vi.restoreAllMocks();
  }
}
