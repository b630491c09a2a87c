import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { type BrowserContext, type CDPSession, chromium, type Page, type Request } from "playwright";
import { examplePeople } from "../../service/world/people/example-people";
import { chromiumPath } from "../chromium.mjs";

/** The client ignores a second tap within this time. */
const betweenTaps = 350;
/** A page counts as loaded after this time without a request. */
const quiet = 500;
const slowNetwork = { offline: false, latency: 150, downloadThroughput: 1_600_000 / 8, uploadThroughput: 750_000 / 8 };
const fastNetwork = { offline: false, latency: 0, downloadThroughput: -1, uploadThroughput: -1 };

/** The client on a simulated phone that is four times slower than this machine and has its own storage. */
export class Phone {
  private readonly underWay = new Set<Request>();
  private lastRequest = 0;

  private constructor(
    private readonly address: string,
    private readonly folder: string,
    private readonly context: BrowserContext,
    readonly page: Page,
    readonly devtools: CDPSession,
  ) {
    const follow = (request: Request, isUnderWay: boolean) => {
      if (isUnderWay) this.underWay.add(request);
      else this.underWay.delete(request);
      this.lastRequest = Date.now();
    };
    page.on("request", (request) => follow(request, true));
    page.on("requestfinished", (request) => follow(request, false));
    page.on("requestfailed", (request) => follow(request, false));
  }

  static async start(address: string): Promise<Phone> {
    const folder = mkdtempSync(join(tmpdir(), "clinic-bench-"));
    const context = await chromium.launchPersistentContext(folder, {
      executablePath: chromiumPath(),
      viewport: { width: 390, height: 844 },
      hasTouch: true,
    });
    // the compiler of these scripts adds calls of this function, which is missing in the browser
    await context.addInitScript("globalThis.__name = (value) => value");
    const page = context.pages()[0] ?? (await context.newPage());
    const devtools = await context.newCDPSession(page);
    await devtools.send("Network.enable");
    await devtools.send("Emulation.setCPUThrottlingRate", { rate: 4 });
    return new Phone(address, folder, context, page, devtools);
  }

  async close(): Promise<void> {
    await this.context.close();
    rmSync(this.folder, { recursive: true, force: true });
  }

  /** Starts the client again, with the page of the URL. */
  async open(url?: string): Promise<void> {
    await this.page.goto(url ? `${this.address}?action=${encodeURIComponent(url)}` : this.address);
  }

  async limitNetwork(kind: "slow" | "fast"): Promise<void> {
    await this.devtools.send("Network.emulateNetworkConditions", kind === "slow" ? slowNetwork : fastNetwork);
  }

  async forgetDownloads(): Promise<void> {
    await this.devtools.send("Network.clearBrowserCache");
  }

  text(text: string) {
    return this.page.getByText(text, { exact: true }).last();
  }

  async tap(text: string): Promise<void> {
    await this.text(text).waitFor();
    await this.page.waitForTimeout(betweenTaps);
    await this.text(text).click();
  }

  async back(): Promise<void> {
    await this.page.waitForTimeout(betweenTaps);
    await this.page.keyboard.press("Escape");
  }

  /** signs in as a manager, who has access to all areas */
  async signIn(password: string): Promise<void> {
    await this.open();
    for (const text of ["同意", "手机号登录", "同意", "密码登录"]) await this.tap(text);
    await this.page.getByPlaceholder("手机号").fill(examplePeople.manager.mobile);
    await this.page.getByPlaceholder("密码").fill(password);
    await this.tap("登录");
    await this.text("统计").waitFor();
    await this.rest();
  }

  /** Waits until no request is running. */
  async rest(): Promise<void> {
    while (this.underWay.size > 0 || Date.now() - this.lastRequest < quiet) await this.page.waitForTimeout(quiet / 5);
  }

  /** the size of all loaded scripts in KB, compressed as they were sent */
  scriptSize(): Promise<number> {
    return this.page.evaluate(() => {
      const files = performance.getEntriesByType("resource") as PerformanceResourceTiming[];
      return files.reduce((sum, file) => sum + (/\.js$/.test(file.name) ? file.encodedBodySize : 0), 0) / 1024;
    });
  }
}
