import { clock } from "@testing/afternoon";
import { drawn, isAtRest, watchScrolling } from "@testing/at-rest";
import { shiftClock } from "@testing/shift-clock";
import { type Browser, type BrowserContextOptions, chromium, type Locator, type Page, type Request } from "playwright";
import { afterAll, afterEach, beforeAll, expect, vi } from "vitest";
import { chromiumPath } from "../scripts/chromium.mjs";
import { workplace } from "../service/areas/people/people-records";
import { signIn } from "../service/testing";
import { examplePeople, type PersonKey } from "../service/world/people/example-people";
import { Sessions } from "../service/world/people/sessions";
import { password, system } from "./system";

declare global {
  /** in the browser: by how many milliseconds the phone's clock is ahead */
  var phoneClock: { lead: number };
  /** in the browser: the texts that have appeared since the last tap */
  var appeared: string[];
}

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

/** The client ignores a second tap or back press within this time. */
const betweenTaps = 320;
/** The client searches when nothing has been typed for 200 ms. */
const beforeSearch = 220;
/** The longest time to wait for something, in milliseconds. It is long because the machine may be busy. */
const patience = 60_000;

/** Whether nothing covers the middle of an element. Scrolls to the element if necessary. Runs in the browser. */
function isInReach([element]: Element[]): boolean {
  if (!element) return false;
  const { x, y, width, height } = element.getBoundingClientRect();
  const hit = document.elementFromPoint(x + width / 2, y + height / 2);
  if (!hit) element.scrollIntoView({ block: "center", inline: "nearest" });
  return element.contains(hit);
}

/** Notes the texts that appear, for `told`. Runs in the browser. */
function watchTexts(): void {
  globalThis.appeared = [];
  new MutationObserver((changes) => {
    for (const { addedNodes } of changes)
      for (const { textContent } of addedNodes) if (textContent) globalThis.appeared.push(textContent);
  }).observe(document, { childList: true, subtree: true });
}

/** What the client has stored after a sign-in. */
function signedIn(person: PersonKey): object {
  const { token } = signIn(system.service, person);
  const { clinic, clinicEmployee } = workplace(system.service.world.store(Sessions).require(token).member!);
  return {
    license_agree_flag: 1,
    appToken: token,
    currentClinic: JSON.stringify(clinic),
    currentClinicEmployee: JSON.stringify(clinicEmployee),
    tokenDate: String(new Date()),
  };
}

/** Writes the client's preferences. Runs in the browser. */
function storePreferences(preferences: object): Promise<void> {
  return new Promise((stored, failed) => {
    const request = indexedDB.open("clinic-files", 1);
    request.onerror = failed;
    request.onupgradeneeded = () => request.result.createObjectStore("files");
    request.onsuccess = () => {
      const transaction = request.result.transaction("files", "readwrite");
      const file = new Blob([JSON.stringify(preferences)]);
      transaction.objectStore("files").put(file, "/documents/share_preferences.dat");
      transaction.oncomplete = () => {
        request.result.close();
        stored();
      };
    };
  });
}

/** A phone with the client, and the actions of its user. */
export class App {
  /** uncaught errors in the page */
  readonly errors: string[] = [];
  private readonly underWay = new Set<Request>();

  private constructor(readonly page: Page) {
    page.on("pageerror", (error) => this.errors.push(String(error)));
    page.on("request", (request) => this.underWay.add(request));
    for (const end of ["requestfinished", "requestfailed"] as const)
      page.on(end as "requestfinished", (request) => this.underWay.delete(request));
  }

  /** Opens the client on a new phone without any stored data. */
  static open(): Promise<App> {
    return App.openIn({ viewport: { width: 390, height: 844 }, hasTouch: true });
  }

  /** Opens the client as a newcomer does: with a mouse, in a window that shows a phone's frame of this width. */
  static openOnDesktop(frameWidth = 390): Promise<App> {
    const storedOptions = { name: "host-options", value: JSON.stringify({ frameWidth }) };
    const origin = new URL(system.address).origin;
    return App.openIn({
      viewport: { width: 1280, height: 900 },
      storageState: { cookies: [], origins: [{ origin, localStorage: [storedOptions] }] },
    });
  }

  /** Opens the client on a phone on which the employee is signed in already. */
  static async of(person: PersonKey): Promise<App> {
    const app = await App.with(signedIn(person));
    await app.see(examplePeople[person].name);
    return app;
  }

  /** Opens the client on a phone that has stored these preferences. */
  static async with(preferences: object): Promise<App> {
    const app = await App.newPhone({ viewport: { width: 390, height: 844 }, hasTouch: true });
    // any file of the same origin: the client must not run yet
    await app.page.goto(new URL("plugins/velmor-bundle/conf.json", system.address).href);
    await app.page.evaluate(storePreferences, preferences);
    await app.page.goto(system.address);
    return app;
  }

  private static async openIn(options: BrowserContextOptions): Promise<App> {
    const app = await App.newPhone(options);
    await app.page.goto(system.address);
    await app.tap("同意");
    return app;
  }

  private static async newPhone(options: BrowserContextOptions): Promise<App> {
    const context = await browser.newContext(options);
    context.setDefaultTimeout(patience);
    await context.addInitScript(`globalThis.phoneClock = ${JSON.stringify(clock)}; (${shiftClock})(phoneClock);`);
    await context.addInitScript(watchScrolling);
    await context.addInitScript(watchTexts);
    const app = new App(await context.newPage());
    opened.push(app);
    return app;
  }

  /** Finds a text. If there are several, the last one, which is on top. */
  text(text: string) {
    return this.page.getByText(text, { exact: true }).last();
  }

  tap(text: string): Promise<void> {
    return this.press(this.text(text));
  }

  /** Taps an icon. Its name is the label for screen readers. */
  tapIcon(name: string): Promise<void> {
    return this.press(this.page.getByLabel(name, { exact: true }).last());
  }

  async press(target: Locator): Promise<void> {
    await this.reach(target);
    await this.sinceLastTap();
    // looks again at what lies under the finger: a list may have moved since
    await target.click();
  }

  /**
   * Waits until the last tap's requests have ended and nothing covers the element, because a page below can contain the
   * same text.
   */
  private reach(target: Locator): Promise<void> {
    return vi.waitFor(async () => {
      await this.requireRest();
      if (!(await target.evaluateAll(isInReach))) throw new Error(`${target} is out of reach`);
    }, patience);
  }

  /** Fails while anything loads or moves. */
  private async requireRest(): Promise<void> {
    await this.page.evaluate(drawn);
    if (this.underWay.size > 0) throw new Error(`still loading: ${[...this.underWay].map((call) => call.url())}`);
    if (!(await this.page.evaluate(isAtRest))) throw new Error("the screen is still moving");
  }

  /** Puts the phone's clock forward instead of waiting. */
  private async sinceLastTap(): Promise<void> {
    await this.page.evaluate((pause) => {
      globalThis.appeared = [];
      globalThis.phoneClock.lead += pause;
    }, betweenTaps);
  }

  /** Waits for a text that stays: what is on a closing page may be gone before a busy machine looks for it. */
  async see(text: string | RegExp): Promise<void> {
    await vi.waitFor(async () => {
      await this.requireRest();
      if (!(await this.page.getByText(text).last().isVisible())) throw new Error(`${text} isn't on the screen`);
    }, patience);
  }

  /** Waits for a short message. It may be gone before a busy machine looks for it. */
  async told(message: string): Promise<void> {
    await this.page.waitForFunction((text) => globalThis.appeared.some((one) => one.includes(text)), message);
  }

  async type(placeholder: string, text: string): Promise<void> {
    const input = this.page.getByPlaceholder(placeholder, { exact: true }).last();
    await this.reach(input);
    await input.fill(text);
    // searches begin a moment after the last key; the rows that they replace can't be tapped
    await this.page.evaluate((pause) => new Promise((done) => setTimeout(done, pause)), beforeSearch);
  }

  /** Presses the system's back button. A panel that is still closing would take the press. */
  async back(): Promise<void> {
    await vi.waitFor(() => this.requireRest(), patience);
    await this.sinceLastTap();
    await this.page.keyboard.press("Escape");
  }

  // ------------------------------------------------------------ steps that many tests need

  async openSignInForm(): Promise<void> {
    await this.tap("手机号登录");
    await this.tap("同意");
  }

  /** Signs in and waits for the home page. */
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

  /** Fills in a field of the medical record on a consultation sheet. */
  async writeRecord(field: string, text: string): Promise<void> {
    await this.tap(field);
    await this.type(`请输入${field}`, text);
    await this.tap("确定");
    await this.see(text);
  }

  /** Adds a medicine in the editor of a prescription. */
  async addMedicine(initials: string, name: string): Promise<void> {
    await this.type("输入药品首字母", initials);
    await this.tap(name);
  }

  /** Fills in a number. The editor has already focused the input, which has no placeholder for herbs. */
  async fillBox(box: string, number: string): Promise<void> {
    await this.page.locator(`input[placeholder="${box}"]:focus, input:not([placeholder]):focus`).waitFor();
    await this.page.keyboard.type(number);
    await this.tap("确认");
  }

  /** Switches from the home page to another clinic's home page. */
  async switchClinic(name: string, shortName: string): Promise<void> {
    await this.tap("我");
    await this.tap("切换门店");
    await this.tap(name);
    await this.text(shortName).waitFor();
  }
}
