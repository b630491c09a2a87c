import type { Drawn } from "../headless/drawn";
import type { Phone } from "./phone";

/** Calls that change nothing, although they are posted. */
const reads = /calculat|order-?no|search|lock|check|query|list|batches|by-?(goods|condition|name)|propert|count/i;

/** A phone's connection. It may be bad for a while, and the person works on meanwhile. */
export class Connection {
  /** what becomes of the next calls that read, or that change something */
  next = { count: 0, reads: false, fate: "" };
  /** requests and answers on their way, with the page that has asked */
  private readonly late: { asker: Drawn | undefined; come(): void }[] = [];
  /** how much the person had done when a call was last spoilt */
  private spoilt = Number.NEGATIVE_INFINITY;

  constructor(private readonly phone: Phone) {}

  /** Whether the screen may still wait for the person, since an answer was spoilt: it takes him some taps to notice. */
  get isBad(): boolean {
    return this.late.length > 0 || this.phone.taps - this.spoilt < 5;
  }

  readonly send = async (request: Request): Promise<Response> => {
    const { next, phone } = this;
    const isRead = request.method === "GET" || reads.test(new URL(request.url).pathname);
    if (next.count === 0 || next.reads !== isRead) return phone.clinic.answer(request);
    next.count--;
    this.spoilt = phone.taps;
    const { fate } = next;
    if (fate === "refused") return new Response("{}", { status: 500 });
    const asker = phone.usablePages.at(-1);
    const end = () => new Promise<void>((come) => this.late.push({ asker, come }));
    if (fate === "overdue") void end().then(() => phone.clinic.answer(request));
    if (fate === "missing") await end();
    if (fate === "overdue" || fate === "missing") throw new Error("the request got lost");
    const answer = await phone.clinic.answer(request);
    if (fate === "lost") throw new Error("the answer is lost");
    await end();
    return answer;
  };

  /** The connection is good again, and the late answers come. Whoever has gone on meanwhile stays where he is. */
  async mend(): Promise<void> {
    const { phone } = this;
    this.next.count = 0;
    for (const { asker, come } of this.late.splice(0)) {
      const page = phone.usablePages.at(-1);
      const name = phone.sheet[0];
      come();
      await phone.clinic.settle();
      // whoever pays by phone may confirm at any time, and who changes the clinic waits for what is being sent. A link to
      // another clinic asks wherever the person is, and there he also hears what has failed. A change of clinic that comes
      // when he has given it up ends his sign-in
      if (page === asker || page === phone.usablePages.at(-1) || /^(等待支付|正在保存)$/.test(name ?? "")) continue;
      if (/^(切换门店|结果未知|没有收到款项|服务协议|.*失败)/.test(phone.sheet[0]!)) continue;
      phone.clinic.noticed.push(`a late answer leads from ${name} to ${phone.sheet.join(" ")}`);
    }
  }
}
