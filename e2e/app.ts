import { type Browser, chromium, type Locator, type Page } from "playwright";
import { afterAll, afterEach, beforeAll, expect, vi } from "vitest";
import { clockOffset } from "../host/testing/afternoon";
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

/** The client counts taps that follow each other more quickly as one. */
const betweenTaps = 320;
const patience = 20_000;

/** The client on a phone of its own, and what a person does with it. */
export class App {
  /** what went wrong in the page without anybody catching it */
  readonly errors: string[] = [];

  private constructor(readonly page: Page) {
    page.on("pageerror", (error) => this.errors.push(String(error)));
  }

  /** On a phone that has never seen the client before. */
  static async open(): Promise<App> {
    const context = await browser.newContext({ viewport: { width: 390, height: 844 }, hasTouch: true });
    context.setDefaultTimeout(patience);
    await context.addInitScript(shiftClock, clockOffset);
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

  /** While a page loads, the same text may stand on the one that it covers: the search begins anew until one is in reach. */
  async press(target: Locator): Promise<void> {
    await vi.waitFor(() => target.click({ trial: true, timeout: 2000 }), patience);
    await this.page.waitForTimeout(betweenTaps);
    await target.click();
  }

  async see(text: string | RegExp): Promise<void> {
    await this.page.getByText(text).last().waitFor();
  }

  async type(placeholder: string, text: string): Promise<void> {
    await this.page.getByPlaceholder(placeholder, { exact: true }).last().fill(text);
  }

  async back(): Promise<void> {
    await this.page.waitForTimeout(betweenTaps);
    await this.page.keyboard.press("Escape");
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
