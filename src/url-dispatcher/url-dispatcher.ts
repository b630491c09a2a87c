import { type HostSubscription, host } from "@host";
import { Subject } from "rxjs";
import { LoginEventType, session } from "@/base-business/session";
import { DisposableTracker } from "@/common-base-module/disposable";
import { LogUtils } from "@/common-base-module/log";
import { URLProtocols } from "./url-protocols";
import { UrlRouter } from "./url-router";
import { UrlUtils } from "./url-utils";

/** Calls from outside the plugin: a tapped notification, a link in another application. */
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

/** true: the handler has taken the URL, no page opens */
export type ActionUrlHandler = (url: string) => boolean;

export class UrlDispatcher extends DisposableTracker {
  private readonly handlers = new Set<ActionUrlHandler>();
  private openPage: ((url: string) => void) | undefined;
  private waiting: string | undefined;
  private started = false;

  /** The navigator stands above this layer: the application says how a page is opened, once it can be. */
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

  /** Lets a live page claim URLs that concern what it already shows. */
  addUrlHandler(handler: ActionUrlHandler): { unsubscribe(): void } {
    this.handlers.add(handler);
    return { unsubscribe: () => this.handlers.delete(handler) };
  }

  /** Outside callers reach registered pages only. The latest URL waits until somebody is signed in, unless it is for that. */
  open(url: string): void {
    const path = UrlUtils.getUrlPath(url ?? "").toLowerCase();
    if (![...UrlRouter.ROUTER.keys()].some((key) => key.toLowerCase() === path)) {
      LogUtils.w(`UrlDispatcher.open unknown url = ${path}`);
      return;
    }
    if (!this.openPage || !(session.isLogin() || path === URLProtocols.LOGIN)) {
      this.waiting = url;
      return;
    }
    for (const handler of this.handlers) if (handler(url)) return;
    this.openPage(url);
  }

  private openWaiting(): void {
    const url = this.waiting;
    this.waiting = undefined;
    if (url) this.open(url);
  }
}

export const urlDispatcher = new UrlDispatcher();
