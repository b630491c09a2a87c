import { readFileSync } from "node:fs";
import { type Browser, chromium, type Page } from "playwright";
import { afterAll, afterEach, beforeAll, expect, inject, vi } from "vitest";
import { chromiumPath } from "../scripts/chromium.mjs";
import { examplePeople, type PersonKey } from "../service/world/example-people";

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

/** The client on a phone of its own, and what a person does with it. */
export class App {
  /** what went wrong in the page without anybody catching it */
  readonly errors: string[] = [];

  private constructor(readonly page: Page) {
    page.on("pageerror", (error) => this.errors.push(String(error)));
  }

  /** On a phone that has never seen the client before. */
  static async open(address = inject("address")): Promise<App> {
    const context = await browser.newContext({ viewport: { width: 390, height: 844 }, hasTouch: true });
    context.setDefaultTimeout(15_000);
    const app = new App(await context.newPage());
    opened.push(app);
    await app.page.goto(address);
    await app.tap("同意");
    return app;
  }

  /** Of equal texts the one on top. */
  text(text: string) {
    return this.page.getByText(text, { exact: true }).last();
  }

  async tap(text: string): Promise<void> {
    await this.text(text).waitFor();
    await this.page.waitForTimeout(betweenTaps);
    await this.text(text).click();
  }

  /** What shows an icon goes by its name for screen readers. */
  async tapIcon(name: string): Promise<void> {
    const icon = this.page.getByLabel(name, { exact: true }).last();
    await icon.waitFor();
    await this.page.waitForTimeout(betweenTaps);
    await icon.click();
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
    await this.type("密码", inject("password"));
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

  /** From home to the home of the other clinic. */
  async switchClinic(name: string, shortName: string): Promise<void> {
    await this.tap("我");
    await this.tap("切换门店");
    await this.tap(name);
    await this.text(shortName).waitFor();
  }
}

/** The code of the latest SMS to the person, once there is one. */
export function smsCode(person: PersonKey): Promise<string> {
  return vi.waitFor(() => {
    const messages = readFileSync(inject("messages"), "utf8").split("\n");
    const latest = messages.findLast((line) => line.startsWith(examplePeople[person].mobile))!;
    return /验证码 (\d+)/.exec(latest)![1]!;
  }, 5000);
}
