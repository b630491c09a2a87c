import type { Drawn } from "../headless/drawn";
import type { Phone } from "./phone";

/** The page that asks, and how much the person had done by then. */
interface Asker {
  page: Drawn | undefined;
  taps: number;
}

/** A phone's connection. It may be bad for a while, and the person works on meanwhile. */
export class Connection {
  /** what a late answer did where the person was by then */
  disturbed: string | undefined;
  /** what becomes of the next calls that read, or that change something */
  private next = { fate: "lost", reads: false, count: 0 };
  private readonly late: { asker: Asker; come(): void }[] = [];
  /** when a call was last spoilt */
  private spoilt = 0;
  /** whose late answer comes just now: what follows from it is also his */
  private answered: Asker | undefined;

  constructor(private readonly phone: Phone) {}

  private get asker(): Asker {
    return this.answered ?? { page: this.phone.usablePages.at(-1), taps: this.phone.taps };
  }

  /** Whether an answer was spoilt a moment ago: the screen may wait for the person. */
  get isBad(): boolean {
    return this.late.length > 0 || Date.now() - this.spoilt < 60_000;
  }

  /** The answers to the next calls are lost or come late, or the service refuses these calls. */
  spoil(count: number, reads: boolean, fate: string): void {
    this.next = { fate, reads, count };
  }

  readonly send = async (request: Request): Promise<Response> => {
    const { next, asker } = this;
    const isSpoilt = next.count > 0 && next.reads === (request.method === "GET");
    if (!isSpoilt) return this.phone.clinic.answer(request);
    next.count--;
    this.spoilt = Date.now();
    if (next.fate === "refused") return new Response("{}", { status: 500 });
    const answer = await this.phone.clinic.answer(request);
    if (next.fate === "lost") throw new Error("the answer is lost");
    await new Promise<void>((come) => this.late.push({ asker, come }));
    return answer;
  };

  /** The connection is good again, and the late answers come. They may only concern the page that has asked. */
  async mend(): Promise<void> {
    const { phone } = this;
    this.next.count = 0;
    for (const { asker, come } of this.late.splice(0)) {
      const { usablePages: before } = phone;
      const typed = [...phone.typed].filter(([, taps]) => taps > asker.taps).map(([input]) => [input, input.value]);
      this.answered = asker;
      come();
      await phone.clinic.settle();
      this.answered = undefined;
      for (const [input, text] of typed as [Drawn, string][])
        if (input.isDrawn && input.value !== text) this.disturbed = `${text} became ${input.value}`;
      if (before.at(-1) === asker.page) continue;
      const others = (some: Drawn[], all: Drawn[]) => some.filter((page) => page !== asker.page && !all.includes(page));
      const name = (page: Drawn) => page.children.flatMap((view) => phone.textsIn(view)).join(" ");
      for (const page of others(phone.usablePages, before)) this.disturbed = `${name(page)} opened`;
      for (const page of others(before, phone.usablePages)) this.disturbed = `${name(page)} closed`;
    }
  }
}
