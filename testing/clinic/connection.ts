import type { Drawn } from "../headless/drawn";
import type { Phone } from "./phone";

/** A phone's connection. It may be bad for a while, and the person works on meanwhile. */
export class Connection {
  /** what becomes of the next calls that read, or that change something */
  private next = { fate: "lost", reads: false, count: 0 };
  /** answers on their way, with the page that has asked, and how much the person had done by then */
  private readonly late: { asker: Drawn | undefined; taps: number; come(): void }[] = [];
  /** how much the person had done when a call was last spoilt */
  private spoilt = Number.NEGATIVE_INFINITY;

  constructor(private readonly phone: Phone) {}

  /** Whether the screen may still wait for the person, since an answer was spoilt. */
  get isBad(): boolean {
    return this.late.length > 0 || this.phone.taps - this.spoilt < 5;
  }

  /** The answers to the next calls are lost or come late, or the service refuses these calls. */
  spoil(count: number, reads: boolean, fate: string): void {
    this.next = { fate, reads, count };
  }

  readonly send = async (request: Request): Promise<Response> => {
    const { next, phone } = this;
    if (next.count === 0 || next.reads !== (request.method === "GET")) return phone.clinic.answer(request);
    next.count--;
    this.spoilt = phone.taps;
    if (next.fate === "refused") return new Response("{}", { status: 500 });
    const [asker, taps] = [phone.usablePages.at(-1), phone.taps];
    const answer = await phone.clinic.answer(request);
    if (next.fate === "lost") throw new Error("the answer is lost");
    await new Promise<void>((come) => this.late.push({ asker, taps, come }));
    return answer;
  };

  /** The connection is good again, and the late answers come. Whoever has gone on meanwhile is left alone. */
  async mend(): Promise<void> {
    const { phone } = this;
    const notice = (what: string) => phone.clinic.noticed.push(`a late answer disturbs: ${what}`);
    this.next.count = 0;
    for (const { asker, taps, come } of this.late.splice(0)) {
      const before = phone.usablePages;
      const typed = [...phone.typed].filter(([, when]) => when > taps).map(([input]) => ({ input, text: input.value }));
      come();
      await phone.clinic.settle();
      for (const { input, text } of typed)
        if (input.isDrawn && input.value !== text) notice(`${text} became ${input.value}`);
      if (before.at(-1) === asker) continue;
      const after = phone.usablePages;
      for (const page of new Set([...before, ...after])) {
        const text = phone.textsOf(page).join(" ");
        // a link to another clinic asks wherever the person is, and whoever pays by phone may confirm at any time
        if (page === asker || /^(切换门店|等待支付)/.test(text)) continue;
        if (!before.includes(page)) notice(`${text} opened`);
        if (!after.includes(page)) notice(`${text} closed`);
      }
    }
  }
}
