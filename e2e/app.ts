import { type Browser, chromium, type Locator, type Page, type Request } from "playwright";
import { afterAll, afterEach, beforeAll, expect, vi } from "vitest";
import { clock } from "../host/testing/afternoon";
import { drawn, isAtRest, watchScrolling } from "../host/testing/at-rest";
import { shiftClock } from "../host/testing/shift-clock";
import { chromiumPath } from "../scripts/chromium.mjs";
import { examplePeople, type PersonKey } from "../service/world/people/example-people";
import { password, system } from "./system";

let browser: Browser;
const opened: App[] = [];

beforeAll(async () => {
  browser = await chromium.launch({ executablePath: chromiumPath() });
});
afterAll(() => browser.close());
afterEach(async () => {
  for (const app of opened.splice(0)) {
    await app.page.context().close();
    expect(app.errors).toEqual([]);
  }
});

/** The client counts taps, and back presses, that follow each other more quickly as one. */
const betweenTaps = 320;
/** A test waits for states, however late a busy machine brings them. */
const patience = 60_000;

/** The element's middle, unless something lies over it; one that is out of sight is scrolled to first. Sent to the page. */
function placeInReach([element]: Element[]): [x: number, y: number] | undefined {
  if (!element) return undefined;
  const { x, y, width, height } = element.getBoundingClientRect();
  const middle: [number, number] = [x + width / 2, y + height / 2];
  const hit = document.elementFromPoint(...middle);
  if (!hit) element.scrollIntoView({ block: "center", inline: "nearest" });
  return hit && element.contains(hit) ? middle : undefined;
}

/** The client on a phone of its own, and what a person does with it. */
export class App {
  /** what went wrong in the page without anybody catching it */
  readonly errors: string[] = [];
  private readonly underWay = new Set<Request>();
  private lastTap = 0;

  private constructor(readonly page: Page) {
    page.on("pageerror", (error) => this.errors.push(String(error)));
    page.on("request", (request) => this.underWay.add(request));
    for (const end of ["requestfinished", "requestfailed"] as const)
      page.on(end as "requestfinished", (request) => this.underWay.delete(request));
  }

  /** On a phone that has never seen the client before. */
  static async open(): Promise<App> {
    const context = await browser.newContext({ viewport: { width: 390, height: 844 }, hasTouch: true });
    context.setDefaultTimeout(patience);
    await context.addInitScript(shiftClock, clock);
    await context.addInitScript(watchScrolling);
    const app = new App(await context.newPage());
    opened.push(app);
    await app.page.goto(system.address);
    await app.tap("同意");
    return app;
  }

  /** Of equal texts the one on top. */
  text(text: string) {
    return this.page.getByText(text, { exact: true }).last();
  }

  tap(text: string): Promise<void> {
    return this.press(this.text(text));
  }

  /** What shows an icon goes by its name for screen readers. */
  tapIcon(name: string): Promise<void> {
    return this.press(this.page.getByLabel(name, { exact: true }).last());
  }

  /** Taps the target once all that the last tap began has ended, and nothing covers it: the same text may stand on the page below. */
  async press(target: Locator): Promise<void> {
    const [x, y] = await vi.waitFor(async () => {
      await this.page.evaluate(drawn);
      if (this.underWay.size > 0) throw new Error(`still loading: ${[...this.underWay].map((call) => call.url())}`);
      if (!(await this.page.evaluate(isAtRest))) throw new Error("the screen is still moving");
      const place = await target.evaluateAll(placeInReach);
      if (!place) throw new Error(`${target} is out of reach`);
      // a panel that the host opens frame by frame is no animation of the document's
      await this.page.evaluate(drawn);
      if (String(await target.evaluateAll(placeInReach)) !== String(place)) throw new Error(`${target} is moving`);
      return place;
    }, patience);
    await this.sinceLastTap();
    await this.page.mouse.click(x, y);
    this.lastTap = Date.now();
  }

  private async sinceLastTap(): Promise<void> {
    const wait = this.lastTap + betweenTaps - Date.now();
    if (wait > 0) await this.page.waitForTimeout(wait);
  }

  async see(text: string | RegExp): Promise<void> {
    await this.page.getByText(text).last().waitFor();
  }

  async type(placeholder: string, text: string): Promise<void> {
    await this.page.getByPlaceholder(placeholder, { exact: true }).last().fill(text);
  }

  async back(): Promise<void> {
    await this.sinceLastTap();
    await this.page.keyboard.press("Escape");
    this.lastTap = Date.now();
  }

  // ------------------------------------------------------------ ways that many tests go

  async openSignInForm(): Promise<void> {
    await this.tap("手机号登录");
    await this.tap("同意");
  }

  /** Ends on the home page. */
  async signIn(person: PersonKey): Promise<void> {
    await this.openSignInForm();
    await this.tap("密码登录");
    await this.type("手机号", examplePeople[person].mobile);
    await this.type("密码", password);
    await this.tap("登录");
    await this.see(examplePeople[person].name);
  }

  async signOut(): Promise<void> {
    await this.tap("我");
    await this.tap("设置");
    await this.tap("退出登录");
    await this.text("确定退出登录？").waitFor();
    await this.tap("退出登录");
    await this.see("手机号登录");
  }

  /** On a consultation sheet. */
  async writeRecord(field: string, text: string): Promise<void> {
    await this.tap(field);
    await this.type(`请输入${field}`, text);
    await this.tap("确定");
    await this.see(text);
  }

  /** In a prescription's editor. */
  async addMedicine(initials: string, name: string): Promise<void> {
    await this.type("输入药品首字母", initials);
    await this.tap(name);
  }

  /** The editor gives the box the focus; the box of a herb has no name. */
  async fillBox(box: string, number: string): Promise<void> {
    await this.page.locator(`input[placeholder="${box}"]:focus, input:not([placeholder]):focus`).waitFor();
    await this.page.keyboard.type(number);
    await this.tap("确认");
  }

  /** From home to the home of the other clinic. */
  async switchClinic(name: string, shortName: string): Promise<void> {
    await this.tap("我");
    await this.tap("切换门店");
    await this.tap(name);
    await this.text(shortName).waitFor();
  }
}
