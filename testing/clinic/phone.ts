import { createRequire } from "node:module";
import { compileFunction } from "node:vm";
import { examplePeople, type PersonKey } from "@service/world/people/example-people";
import { inject } from "vitest";
import type * as Client from "../headless";
import type { Drawn } from "../headless/drawn";
import { type Offer, Screen } from "../headless/screen";
import type { Clinic } from "./clinic";
import { Connection } from "./connection";
import { happen } from "./events";
import { type Choose, NotThere } from "./luck";

/** Makes a client with variables of its own, see `headless/build.ts`. */
const loadClient = compileFunction(inject("client"), ["require", "exports"], { filename: "client.js" });

const isEvent = (part: string) => /^(kiv:|the )/.test(part);

const waysOut = ["返回", "关闭", "取消", "退出登录"];

/** `*` stands for any text. */
const matches = (pattern: string) => {
  const form = new RegExp(`^${pattern.replaceAll(/[$()+.?[\]^{}]/g, "\\$&").replaceAll("*", ".*")}$`, "s");
  return (text: string) => form.test(text);
};

/** A phone on which somebody works: the whole client, with a session, files and a socket of its own. */
export class Phone extends Screen {
  readonly client = {} as typeof Client;
  readonly connection = new Connection(this);
  protected readonly root: Drawn;
  /** what was done in the present step, and what happened meanwhile */
  done: string[] = [];
  /** chooses among all that a way may mean */
  pick: Choose = (list) => list.at(-1)!;
  /** how often the person has tapped or typed */
  taps = 0;
  /** when he last typed into an input, in taps */
  readonly typed = new Map<Drawn, number>();
  /** what will happen after so many taps */
  private readonly ahead = new Map<number, string>();

  constructor(
    readonly clinic: Clinic,
    readonly name: string,
  ) {
    super();
    loadClient(createRequire(import.meta.url), this.client);
    this.client.shareService({ ...clinic.service, fetch: this.connection.send });
    this.client.answerCall("Scanner", "scan", () => "1234567890123456");
    this.root = this.client.draw(this.client.start({}));
  }

  /** The ids of the clinic in which he works just now. */
  get clinicNow(): { clinicId: string; chainId: string } {
    return { clinicId: "", chainId: "", ...this.client.userCenter.clinic };
  }

  async signIn(): Promise<void> {
    await this.clinic.settle();
    const { mobile } = examplePeople[this.name.replace(/\d$/, "") as PersonKey];
    await Promise.all([this.client.userCenter.loginWithPassword(mobile, "86", "example"), this.clinic.settle()]);
    await this.clinic.settle();
    // an advertisement above the first page
    await this.follow("暂不需要?");
  }

  /**
   * Goes a way through the client, such as `收费 → 现金`. It ends with `NotThere` where something is missing.
   *
   * - `收费` taps what bears this text, `现金|微信` one of these, `执行*` whatever begins so, `*` anything but a way out
   * - `row *待诊*` taps an entry of the list
   * - `数量: 1|2.5` types one of these into the input after this text, or that has it as its hint
   * - `确定?` taps only if it is there
   * - `home` goes back to the first page, `back` presses the system's button, `yes` agrees to the question that may be open
   * - `kiv://…` and `the …` aren't his own doing, see `events.ts`
   */
  async follow(way: string): Promise<void> {
    for (const part of way.split(" → ")) {
      const [place, text] = part.split(": ");
      if (part === "home") await this.home();
      else if (part === "back") await this.back();
      else if (part === "yes") await (this.shows("取消") && this.tap(this.offers.at(-1)));
      else if (isEvent(part)) {
        this.done.push(part);
        await happen(part, this);
      } else if (text) await this.type(place!, this.pick(text.split("|")));
      else if (this.meant(part).length > 0) await this.tap(this.pick(this.meant(part)));
      else if (!part.endsWith("?")) throw this.lacks(part);
    }
  }

  /** Everything that such a part of a way may mean. */
  meant(part: string): Offer[] {
    const [, isRow, names] = /^(row )?(.*?)\??$/s.exec(part)!;
    return names!.split("|").flatMap((name) => {
      const meant = (isRow ? this.rows : this.offers).filter(({ text }) => matches(name)(text));
      if (name.includes("*")) return meant.filter(({ text }) => !waysOut.includes(text));
      return meant.at(-1) ?? this.offers.filter(({ view }) => this.textsIn(view).includes(name));
    });
  }

  private lacks(what: string): NotThere {
    return new NotThere(`${this.name} ${this.done.join(" → ")}: there is no ${what} on ${this.texts.join(" | ")}`);
  }

  async tap(wanted: string | Offer | undefined): Promise<void> {
    const offer = typeof wanted === "string" ? this.meant(wanted).at(-1) : wanted;
    if (!offer) throw this.lacks(`${wanted}`);
    this.press(offer);
    await this.hasDone(offer.text);
  }

  async type(after: string, text: string): Promise<void> {
    const input = this.inputAfter(matches(after));
    if (!input) throw this.lacks(`input for ${after}`);
    input.focus();
    input.enter(text);
    input.blur();
    this.typed.set(input, this.taps + 1);
    await this.hasDone(`${after}: ${text}`);
  }

  private async hasDone(act: string): Promise<void> {
    this.done.push(act);
    await this.clinic.settle();
    const event = this.ahead.get(++this.taps);
    if (event) await this.follow(event);
  }

  private async back(): Promise<void> {
    this.done.push("back");
    this.pressBack();
    await this.clinic.settle();
  }

  /** Goes back to the first page. Questions on the way are answered with yes. */
  async home(): Promise<void> {
    const before = this.done;
    this.done = [];
    for (let tries = 0; tries < 20 && this.pages.length > 1; tries++) {
      const { length } = this.pages;
      await this.back();
      if (this.pages.length > length) await this.tap(this.offers.at(-1));
      // no page can be left while it saves
      if (this.pages.length === length) await this.connection.mend();
    }
    await this.tap("首页");
    // how he got there doesn't matter
    this.done = [...before, ...this.done.filter(isEvent), "home"];
  }

  /** The present step as a line of a story, see `Clinic.tell`. */
  get told(): string | undefined {
    const { name, done } = this;
    if (done.length === 0) return undefined;
    return done[0] === "home" ? `${name}: ${done.slice(1).join(" → ")}` : `${name} goes on: ${done.join(" → ")}`;
  }

  /** The event will happen after so many taps, whatever he does by then. */
  later(taps: number, event: string): void {
    this.ahead.set(this.taps + taps, event);
  }

  /** Nothing more happens to him, and the connection is good. */
  async calm(): Promise<void> {
    this.ahead.clear();
    await this.connection.mend();
  }
}
