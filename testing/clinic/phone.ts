import type { Service } from "@service/app";
import { examplePeople, type PersonKey } from "@service/world/people/example-people";
import { Sessions } from "@service/world/people/sessions";
import { phones, settle } from "./clock";
import { Connection } from "./connection";
import { OwnModules } from "./modules";
import type { Choose } from "./picks";
import type { Drawn } from "./screen";

type Client = typeof import("./client");

/** Something that can be tapped. */
export interface Offer {
  text: string;
  view: Drawn;
  /** of an entry in a list */
  id?: string;
}

/** What the person looked for isn't on the screen, so that the step ends here. */
export class NotThere extends Error {}

const waysOut = ["返回", "关闭", "取消", "退出登录"];

/** `*` stands for any text. */
const matches = (pattern: string, text: string) =>
  new RegExp(`^${pattern.replaceAll(/[$()+.?[\]^{}]/g, "\\$&").replaceAll("*", ".*")}$`, "s").test(text);

/** Icons are characters of a font of their own. */
const isRead = (text: string) => /[^\s\uE000-\uF8FF]/.test(text);

const rowOf = (view: Drawn | undefined): Drawn | undefined =>
  view?.type === "Row" ? view : view && rowOf(view.parent);

/** A phone on which somebody works: the whole client, with a session, files and a socket of its own. */
export class Phone {
  /** what was tapped and typed in the present step */
  done: string[] = [];
  /** the entry of a list that was opened last */
  lastRow: string | undefined;
  readonly connection: Connection;

  private constructor(
    readonly modules: OwnModules,
    readonly client: Client,
    private readonly screen: Drawn,
    private readonly service: Service,
    private readonly person: PersonKey,
  ) {
    this.connection = new Connection(this);
  }

  static async open(service: Service, person: PersonKey): Promise<Phone> {
    const modules = new OwnModules();
    const client = await modules.load<Client>("/testing/clinic/client.ts");
    client.shareService(service);
    const phone = new Phone(modules, client, client.draw(client.start({})), service, person);
    phones.add(phone);
    await settle();
    await phone.signIn();
    // an advertisement above the first page
    if (phone.shows("暂不需要")) await phone.tap("暂不需要");
    return phone;
  }

  private async signIn(): Promise<void> {
    const { mobile } = examplePeople[this.person];
    await Promise.all([this.client.userCenter.loginWithPassword(mobile, "86", "example"), settle()]);
    await settle();
  }

  switchOff(): void {
    phones.delete(this);
  }

  // ------------------------------------------------------------ reading

  /** Everything on the screen from top to bottom, without the pages below the top one. */
  private *visible(view: Drawn = this.screen): Iterable<Drawn> {
    const { type, props } = view;
    if (view.hidden || (type === "NavigatorItem" && (props.closing || !(props.active || props.passThrough)))) return;
    yield view;
    const children = type === "ViewPager" ? view.children.slice(view.page, view.page + 1) : view.children;
    for (const child of children) yield* this.visible(child);
  }

  textsIn(view?: Drawn): string[] {
    const texts = [...this.visible(view)].map(({ type, props, value }) => (type === "text" ? props.text : value));
    return texts.filter(isRead);
  }

  get texts(): string[] {
    return this.textsIn();
  }

  /** What the page or dialog on top shows. */
  get sheet(): string[] {
    return this.textsIn(this.pages.at(-1));
  }

  /** What the program has just said, in a short message or a dialog. */
  get said(): string {
    const floating = [...this.visible()].filter(({ props }) => props.passThrough);
    const dialog = this.page === "kiv-dialog" ? this.sheet : [];
    return [...floating.flatMap((view) => this.textsIn(view)), ...dialog].join(" ");
  }

  /** Everything that can be tapped. */
  get offers(): Offer[] {
    return [...this.visible()].flatMap((view) => {
      // a tap beside everything else only closes the keyboard
      if (!view.props.onClick || view.parent?.type === "NavigatorItem") return [];
      return { text: view.props.accessibilityLabel || this.textsIn(view).join(" "), view };
    });
  }

  /** The entries of the list on the screen. */
  get rows(): Offer[] {
    const rows = this.offers.filter(({ view }) => view.parent?.type === "Row");
    return rows.map(({ view }) => ({ text: this.textsIn(view).join(" "), view, id: view.parent!.props.id }));
  }

  shows(text: string): boolean {
    return this.texts.includes(text);
  }

  /** The name of the page on top. */
  get page(): string | undefined {
    return [...this.visible(this.pages.at(-1))].find(({ props }) => props.accessibilityLabel)?.props.accessibilityLabel;
  }

  // ------------------------------------------------------------ working

  /** Taps what bears this label or text. Without one, the step ends. */
  async tap(wanted: string | Offer | undefined): Promise<void> {
    const offer = typeof wanted === "string" ? this.meant(wanted).at(-1) : wanted;
    if (!offer) throw new NotThere(`there is no ${wanted}`);
    this.lastRow = rowOf(offer.view)?.props.id ?? this.lastRow;
    this.client.Drawn.focused?.blur();
    offer.view.props.onClick({ page_x: 0, page_y: 0, consume() {} });
    await this.hasDone(offer.text);
  }

  /** Types into the first input after this text, or that has it as its hint. */
  async type(after: string, text: string): Promise<void> {
    const views = [...this.visible()];
    const place = views.findIndex(({ props }) =>
      [props.text, props.placeholder, props.accessibilityLabel].some((text) => text && matches(after, text)),
    );
    const input = place < 0 ? undefined : views.slice(place).find(({ type }) => type === "TextInput");
    if (!input || input.props.editable === false) throw new NotThere(`there is no input for ${after}`);
    input.focus();
    input.enter(text);
    input.blur();
    this.connection.hasTyped(input);
    await this.hasDone(`${after}: ${text}`);
  }

  private async hasDone(act: string): Promise<void> {
    this.done.push(act);
    await settle();
    await this.connection.hasWorked();
  }

  /**
   * Does what a story tells, with arrows between the taps:
   *
   * - `收费` taps what bears this text, `现金|微信` one of these, `执行*` whatever begins so, `*` anything but a way out
   * - `row *待诊*` taps an entry of the list
   * - `数量: 1|2.5` types one of these
   * - `确定?` taps only if it is there
   * - `home` goes back to the first page, `yes` agrees to the question that may be open
   * - `kiv://…` is a link that arrives, `the …` happens to the connection
   */
  async follow(story: string, pick: Choose = (list) => list.at(-1)!): Promise<void> {
    for (const part of story.split(" → ")) {
      const [place, text] = part.split(": ");
      const offers = text ? [] : this.meant(part);
      if (part === "home") await this.home();
      else if (part === "yes") await this.agree();
      else if (part.startsWith("the ")) await this.connection.happens(part);
      else if (part.startsWith("kiv://")) await this.openLink(part);
      else if (text) await this.type(place!, pick(text.split("|")));
      else if (offers.length > 0) await this.tap(pick(offers));
      else if (!part.endsWith("?")) throw new NotThere(`there is no ${part}`);
    }
  }

  private async agree(): Promise<void> {
    if (this.shows("取消")) await this.tap(this.offers.at(-1));
  }

  /** Everything that such a part of a story may mean. */
  meant(part: string): Offer[] {
    const [, isRow, names] = /^(row )?(.*?)\??$/.exec(part)!;
    return names!.split("|").flatMap((name) => {
      const meant = (isRow ? this.rows : this.offers).filter(({ text }) => matches(name, text));
      if (name.includes("*")) return meant.filter(({ text }) => !waysOut.includes(text));
      return meant.at(-1) ?? this.offers.filter(({ view }) => this.textsIn(view).includes(name));
    });
  }

  // ------------------------------------------------------------ pages

  /** All pages and dialogs that are open, the top one last. */
  private get pages(): Drawn[] {
    return this.screen.children
      .flatMap(({ children }) => [...children])
      .flatMap((view) => [view, ...view.children])
      .filter(({ type, props }) => type === "NavigatorItem" && !props.closing && !props.passThrough);
  }

  /** The pages and dialogs that somebody can be on: in a loading dialog there is nothing to tap. */
  get places(): Drawn[] {
    const isOffered = (view: Drawn): boolean =>
      (!!view.props.onClick && view.parent?.type !== "NavigatorItem") || view.children.some(isOffered);
    return this.pages.filter(isOffered);
  }

  /** Presses the system's back button. */
  async back(): Promise<void> {
    const page = this.pages.findLast(({ props }) => props.active);
    const listener =
      page && [...this.visible(page)].findLast(({ type, props }) => type === "WillPopListener" && props.onWillPop);
    if (listener) listener.props.onWillPop(false);
    else page?.props.onBack();
    await settle();
  }

  /** A link arrives from outside the client. */
  async openLink(action: string): Promise<void> {
    this.done.push(action);
    this.client.emitHostEvent("ThirdCall", { action });
    await settle();
  }

  /** The service ends the sign-in, as after a new password. The person signs in again if nothing would be lost. */
  async renewSignIn(): Promise<void> {
    await this.connection.mend();
    this.done.push("the token is refused");
    const { userCenter } = this.client;
    const sessions = this.service.world.store(Sessions);
    sessions.end(sessions.require(userCenter.appToken()));
    await Promise.all([userCenter.updateUserInfo().catch(() => {}), settle()]);
    if (!userCenter.isLogin()) await this.signIn();
  }

  /** Leaves the client for another one, or comes back to it. */
  async switchTo(state: "Background" | "Foreground"): Promise<void> {
    this.client.emitHostEvent(`appEnter${state}`, {});
    await settle();
  }

  /** Closes the page, unless something would be lost. */
  async close(): Promise<void> {
    const { length } = this.pages;
    await this.back();
    if (this.pages.length < length) return;
    await this.back();
    throw new NotThere("there is unsaved work");
  }

  /** Goes back to the first page. Questions on the way are answered with yes. */
  async home(): Promise<void> {
    for (let tries = 0; tries < 20 && this.pages.length > 1; tries++) {
      const before = this.pages.length;
      await this.back();
      if (this.pages.length > before) await this.tap(this.offers.at(-1));
      // no page can be left while it saves
      if (this.pages.length === before) await this.connection.receive();
    }
    await this.tap("首页");
    this.done = [];
  }
}
