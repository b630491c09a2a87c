import { settle } from "./clock";
import type { Fault } from "./host";
import type { Phone } from "./phone";
import type { Drawn } from "./screen";

/** Where the person was, and how much he had done by then. */
export interface Place {
  page: Drawn | undefined;
  acts: number;
}

/** A phone's connection. It may be bad for a while, and the person works on meanwhile. */
export class Connection {
  /** what a late answer did where the person was by then */
  disturbed: string | undefined;
  /** how often the person has tapped or typed */
  private acts = 0;
  /** what will happen, by the number of the act after which it happens */
  private readonly ahead = new Map<number, string>();
  /** when something was last typed into an input */
  private readonly typed = new Map<Drawn, number>();

  constructor(private readonly phone: Phone) {
    phone.client.traffic.place = this.place;
  }

  private readonly place = (): Place => ({ page: this.phone.places.at(-1), acts: this.acts });

  /** Whether an answer was spoilt a moment ago, or since the person last did something: the screen may wait for him. */
  get isBad(): boolean {
    const { late, spoilt } = this.phone.client.traffic;
    return late.length > 0 || Date.now() - spoilt.time < 60_000 || this.acts - spoilt.acts < 5;
  }

  /** Something will happen when the person has tapped or typed so many times. */
  expect(acts: number, event: string): void {
    this.ahead.set(this.acts + acts, event);
  }

  hasTyped(input: Drawn): void {
    this.typed.set(input, this.acts + 1);
  }

  async hasWorked(): Promise<void> {
    const event = this.ahead.get(++this.acts);
    if (event) await this.happens(event);
  }

  /** "the next change is lost", "the next 3 reads are late", "the answers come" */
  async happens(event: string): Promise<void> {
    this.phone.done.push(event);
    const [, count = "1", kind, fault] = /^the next (?:(\d+) )?(read|change)s? (?:is|are) (\w+)$/.exec(event) ?? [];
    const { traffic } = this.phone.client;
    if (fault) traffic.spoils = { fault: fault as Fault, reads: kind === "read", count: Number(count) };
    else await this.receive();
  }

  /** The connection is good, and stays so. */
  async mend(): Promise<void> {
    this.ahead.clear();
    await this.receive();
  }

  /** The late answers come. They may only concern the page that has asked, and nothing that was typed since. */
  async receive(): Promise<void> {
    const { phone } = this;
    const { traffic } = phone.client;
    traffic.spoils.count = 0;
    for (const { asker, come } of traffic.late.splice(0)) {
      const { places } = phone;
      const typed = [...this.typed]
        .filter(([, act]) => act > asker.acts)
        .map(([input]) => ({ input, text: input.value }));
      // what the page asks for next is also its own
      traffic.place = () => asker;
      come();
      await settle();
      traffic.place = this.place;
      const changed = typed.find(({ input, text }) => input.isDrawn && input.value !== text);
      if (changed) this.disturbed = `${changed.text} became ${changed.input.value}`;
      if (places.at(-1) === asker.page) continue;
      const others = (some: Drawn[], all: Drawn[]) => some.filter((page) => page !== asker.page && !all.includes(page));
      const name = (page: Drawn) => page.children.flatMap((view) => phone.textsIn(view)).join(" ");
      for (const page of others(phone.places, places)) this.disturbed = `${name(page)} opened`;
      for (const page of others(places, phone.places)) this.disturbed = `${name(page)} closed`;
    }
  }
}
