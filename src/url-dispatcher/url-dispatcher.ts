import { type HostSubscription, host } from "@host";
import { Subject } from "rxjs";
import { LoginEventType, session } from "@/base-business/session";
import { DisposableTracker } from "@/common-base-module/disposable";
import { LogUtils } from "@/common-base-module/log";
import { URLProtocols } from "./url-protocols";
import { UrlRouter } from "./url-router";
import { UrlUtils } from "./url-utils";

/** URLs that come from outside the plugin: from a tapped notification or another application. */
export class ThirdCall {
  readonly thirdCallObserver = new Subject<string>();
  private readonly listener: HostSubscription;

  constructor() {
    this.listener = host.on("ThirdCall", ({ action }: { action: string }) => this.thirdCallObserver.next(action));
    host.call("ThirdCall", "register", {}).catchIgnore();
  }

  dispose(): void {
    this.listener.remove();
    this.thirdCallObserver.complete();
  }
}

/** Answers true if it shows what the URL names, so that no page opens. */
export type ActionUrlHandler = (url: string) => boolean | Promise<boolean>;

export class UrlDispatcher extends DisposableTracker {
  private readonly handlers = new Set<ActionUrlHandler>();
  private openPage: ((url: string) => void) | undefined;
  private waiting: string | undefined;
  private started = false;

  /**
   * Sets how a page is opened. The navigator belongs to a higher layer, so the application passes this in when it is
   * ready.
   */
  connect(openPage: (url: string) => void): void {
    this.openPage = openPage;
    this.openWaiting();
  }

  init(): void {
    if (this.started) return;
    this.started = true;
    const thirdCall = new ThirdCall();
    this.addDisposable(thirdCall);
    thirdCall.thirdCallObserver.subscribe((url) => this.open(url)).addToDisposableBag(this);
    session.loginObserver
      .subscribe(({ type }) => type === LoginEventType.loginIn && this.openWaiting())
      .addToDisposableBag(this);
  }

  /** Lets an open page come back for URLs that name what it already shows. */
  addUrlHandler(handler: ActionUrlHandler): { unsubscribe(): void } {
    this.handlers.add(handler);
    return { unsubscribe: () => this.handlers.delete(handler) };
  }

  /** Whether an open page now shows what the URL names. The page opened last is asked first. */
  async isShown(url: string): Promise<boolean> {
    for (const handler of [...this.handlers].reverse()) if (await handler(url)) return true;
    return false;
  }

  /**
   * The way to whatever a notification, message, card or link names; only registered pages can be reached. Until
   * somebody has signed in and chosen a clinic, the latest URL waits, unless it leads to one of these steps.
   */
  open(url: string): void {
    const path = UrlUtils.getUrlPath(url ?? "").toLowerCase();
    if (!UrlRouter.hasPage(path)) {
      LogUtils.w(`UrlDispatcher.open unknown url = ${path}`);
      return;
    }
    const isReady = session.isLogin() && (!!session.clinic || path === URLProtocols.CLINIC_CHANGE);
    if (this.openPage && (isReady || path === URLProtocols.LOGIN)) this.openPage(url);
    else this.wait(url);
  }

  /** Keeps the URL for `openWaiting`. */
  wait(url: string): void {
    this.waiting = url;
  }

  /** Called when home has opened, so that what has waited opens above it. */
  openWaiting(): void {
    const url = this.waiting;
    this.waiting = undefined;
    if (url) this.open(url);
  }
}

export const urlDispatcher = new UrlDispatcher();
