import { createRequire } from "node:module";
import { compileFunction } from "node:vm";
import { type Conversation, Conversations } from "@service/world/chat/conversations";
import { OnlineConsultations } from "@service/world/chat/online-consultations";
import { examplePeople, type PersonKey } from "@service/world/people/example-people";
import { type Member, People } from "@service/world/people/people";
import { Sessions } from "@service/world/people/sessions";
import { inject } from "vitest";
import { IMMsgType, IMSceneType } from "@/outpatient/data/online/im-codes";
import type * as Client from "../headless";
import type { Drawn } from "../headless/drawn";
import { type Offer, Screen } from "../headless/screen";
import type { Clinic } from "./clinic";
import { Connection } from "./connection";
import { lackingOn, untoldOn } from "./laws";
import { type Choose, NotThere } from "./luck";
import { entrances } from "./people";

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
  client: typeof Client;
  readonly connection = new Connection(this);
  protected root: Drawn;
  /** what was done in the present line of the story, and what happened meanwhile */
  done: string[] = [];
  /** chooses among all that a way may mean */
  pick: Choose = (list) => list.at(-1)!;
  /** how often the person has tapped or typed */
  taps = 0;

  constructor(
    readonly clinic: Clinic,
    readonly name: string,
  ) {
    super();
    this.client = this.load();
    this.root = this.client.draw(this.client.start({}));
  }

  /** A new client, which finds the files of the one before. */
  private load(files = {}): typeof Client {
    const client = {} as typeof Client;
    loadClient(createRequire(import.meta.url), client);
    client.keep(files);
    // one that has ended hears nothing any more
    const send = (request: Request) =>
      client === this.client ? this.connection.send(request) : new Promise<never>(() => {});
    client.shareService({ ...this.clinic.service, fetch: send });
    client.answerCall("Scanner", "scan", () => "1234567890123456");
    return client;
  }

  /** The application ends while he works, without another word, and he opens it again. */
  private async restart(): Promise<void> {
    this.client = this.load(this.client.end());
    this.root = this.client.draw(this.client.start({}));
    await this.clinic.settle();
    await this.connection.mend();
    // a change of clinic had begun
    if (!this.client.userCenter.isLogin()) await this.signIn();
  }

  async signIn(): Promise<void> {
    await this.clinic.settle();
    const { mobile } = examplePeople[this.name.replace(/\d$/, "") as PersonKey];
    await Promise.all([this.client.userCenter.loginWithPassword(mobile, "86", "example"), this.clinic.settle()]);
    await this.clinic.settle();
    // an advertisement above the first page
    await this.follow("暂不需要? → 首页");
  }

  /**
   * Goes a way through the client, such as `收费 → 现金`. It ends with `NotThere` where something is missing.
   *
   * - `收费` taps what bears this text, `现金|微信` one of these, `执行*` whatever begins so, `*` anything but a way out
   * - `row *待诊*` taps an entry of the list
   * - `数量: 1|2.5` types one of these into the input after this text, or that has it as its hint
   * - `确定?` taps only if it is there
   * - `home` goes back to the first page, `back` presses the system's button, `yes` agrees to the question that may be open
   * - `at 收费单` opens such a page, unless one is open that offers what comes next
   * - `again` closes the page and opens it anew
   * - `kiv://…` and `the …` aren't his own doing, see `happen`
   */
  async follow(way: string): Promise<void> {
    const parts = way.split(" → ").filter(Boolean);
    for (const [place, part] of parts.entries()) {
      const [input, text] = part.split(": ");
      if (part === "home") await this.home();
      else if (part === "back") await this.back();
      else if (part === "again") await this.reopen();
      else if (part === "yes") await (this.texts.includes("取消") && this.tap(this.offers.at(-1)));
      else if (part.startsWith("at ")) await this.open(part.slice(3), parts[place + 1]!);
      else if (isEvent(part)) await this.happen(part);
      else if (text) await this.type(input!, this.pick(text.split("|")));
      else await this.choose(part);
    }
  }

  /** Everything that such a part of a way may mean. */
  private meant(part: string): Offer[] {
    const [, isRow, names] = /^(row )?(.*?)\??$/s.exec(part)!;
    return names!.split("|").flatMap((name) => {
      const meant = (isRow ? this.rows : this.offers).filter(({ text }) => matches(name)(text));
      if (name.includes("*")) return meant.filter(({ text }) => !waysOut.includes(text));
      return meant.at(-1) ?? this.offers.filter(({ view }) => this.textsIn(view).includes(name));
    });
  }

  private async choose(part: string): Promise<void> {
    const meant = this.meant(part);
    if (meant.length === 0 && part.endsWith("?")) return;
    if (meant.length === 0) throw this.lacks(part);
    // colleagues often go on with the patient whom somebody has just had, but not in a story without luck
    const same = meant.filter(({ id, text }) => id && text.split(" ")[0] === this.clinic.lastPatient);
    await this.tap(this.pick(same.length > 0 && this.pick([true, false]) ? same : meant));
  }

  private lacks(what: string): NotThere {
    return new NotThere(`${this.name} ${this.done.join(" → ")}: there is no ${what} on ${this.texts.join(" | ")}`);
  }

  private async tap(offer: Offer | undefined): Promise<void> {
    if (!offer) throw this.lacks("entry");
    if (offer.id) this.clinic.lastPatient = offer.text.split(" ")[0];
    this.press(offer);
    // so that the story can be told again
    await this.hasDone((offer.id ? "row " : "") + offer.text.replaceAll(/ → |: |\|/g, "*"));
  }

  private async type(after: string, text: string): Promise<void> {
    const input = this.inputAfter(matches(after));
    if (!input) throw this.lacks(`input for ${after}`);
    input.focus();
    input.enter(text);
    input.blur();
    await this.hasDone(`${after}: ${text}`);
  }

  private async back(): Promise<void> {
    this.pressBack();
    await this.hasDone("back");
  }

  private async hasDone(act: string): Promise<void> {
    this.done = [...this.done, act];
    this.taps++;
    await this.clinic.settle();
  }

  /** Goes back to the first page. Questions on the way are answered with yes. */
  private async home(): Promise<void> {
    const before = this.done;
    for (let tries = 0; tries < 20 && this.pages.length > 1; tries++) {
      const { length } = this.pages;
      await this.back();
      if (this.pages.length > length) await this.tap(this.offers.at(-1));
      // no page can be left while it saves
      if (this.pages.length === length) await this.connection.mend();
    }
    await this.follow("首页");
    // how he got there doesn't matter
    this.done = [...before, "home"];
  }

  /** The line of the story as it went, see `Clinic.tell`. */
  get told(): string {
    const [first, ...rest] = this.done;
    return first === "home" ? `${this.name}: ${rest.join(" → ")}` : `${this.name} goes on: ${this.done.join(" → ")}`;
  }

  private async open(page: string, next: string): Promise<void> {
    const { done } = this;
    const isOpen = () => [this.pageName, this.sheet[0]].some((name) => name && matches(page)(name));
    for (let tries = 4; tries > 0 && !(isOpen() && this.meant(next).length > 0); tries--) {
      this.done = done;
      await this.follow(`home → ${entrances[page]}`);
    }
  }

  private async reopen(): Promise<void> {
    if (this.pages.length < 3) throw this.lacks("sheet above a list");
    await this.connection.mend();
    await this.clinic.waitForPatients();
    const { done, sheet } = this;
    await this.follow("the phone is put aside");
    const { sheet: returned } = this;
    await this.back();
    await this.tap(this.rows.find(({ id }) => id === this.lastRow));
    this.done = [...done, "again"];
    if (this.connection.isBad) return;
    const [untold, lacking] = [untoldOn(sheet, this.sheet), lackingOn(returned, this.sheet)];
    if (untold.length > 0) this.clinic.noticed.push(`an open page lacks ${untold.join(" ")}`);
    if (lacking.length > 0) this.clinic.noticed.push(`whoever comes back to a page lacks ${lacking.join(" ")}`);
  }

  /**
   * What happens to somebody while he works:
   *
   * - `the next 3 reads are late`, `lost` or `refused`, or the next changes, and at last `the answers come`. Changes may also
   *   be `missing`: they never arrive, which shows only then; or `overdue`: given up, they arrive only then
   * - `the phone is put aside` for a moment, `the night passes` for everybody
   * - `the sign-in ends`, as after a new password; `the application ends`, as without power
   * - `the patients write`, one of them at a time
   * - `the line is cut`: nothing is pushed any more, until the phone has connected again
   * - `kiv://…`: a link arrives from outside the client
   */
  private async happen(event: string): Promise<void> {
    this.done = [...this.done, event];
    const { clinic, client, connection } = this;
    const [, count, kind, fate] = /^the next (\d+) (read|change)s are (\w+)$/.exec(event) ?? [];
    if (fate) connection.next = { count: Number(count), reads: kind === "read", fate };
    else if (event === "the answers come") await connection.mend();
    else if (event === "the night passes") await clinic.sleep();
    else if (event === "the sign-in ends") await this.endSignIn();
    else if (event === "the application ends") await this.restart();
    else if (event === "the patients write") await this.hearPatient();
    else if (event === "the line is cut") {
      clinic.service.push.disconnect(client.userCenter.appToken() ?? "");
      await clinic.settle();
    } else if (event === "the phone is put aside") {
      await this.switchTo("Background");
      await this.switchTo("Foreground");
    } else {
      client.emitHostEvent("ThirdCall", { action: event });
      await clinic.settle();
    }
  }

  /** One of the patients writes, but not in a paid chat that has a later one. */
  private async hearPatient(): Promise<void> {
    const { world } = this.clinic.service;
    const chats = world.store(Conversations);
    const isOpen = ({ id, clinic: { chainId }, scene }: Conversation) =>
      scene === IMSceneType.patientConsultation || world.store(OnlineConsultations).findByConversation(chainId, id);
    const chat = this.pick(chats.of(this.member!).filter(isOpen));
    chats.post(chat, { msgType: IMMsgType.text, body: { text: `第${chat.messages.length}句` } });
    await this.clinic.settle();
  }

  /** The person in the clinic where he works now, while he is signed in. */
  get member(): Member | undefined {
    const { employee, clinic } = this.client.userCenter;
    return this.clinic.service.world.store(People).member(employee?.id ?? "", clinic?.clinicId ?? "");
  }

  /** Leaves the client for another one, or comes back to it. */
  async switchTo(state: "Background" | "Foreground"): Promise<void> {
    this.client.emitHostEvent(`appEnter${state}`, {});
    await this.clinic.settle();
  }

  /** The client asks before anything is lost. If nothing is, he signs in again. */
  private async endSignIn(): Promise<void> {
    const { userCenter } = this.client;
    await this.connection.mend();
    const sessions = this.clinic.service.world.store(Sessions);
    sessions.end(sessions.require(userCenter.appToken()));
    await Promise.all([userCenter.updateUserInfo().catch(() => {}), this.clinic.settle()]);
    if (!userCenter.isLogin()) await this.signIn();
  }
}
