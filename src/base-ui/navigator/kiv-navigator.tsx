import { NavigatorItem, View } from "@host";
import type { ReactElement, ReactNode } from "react";
import { Subject } from "rxjs";
import { keyboardListener } from "@/base-business/native/keyboard-listener";
import { Completer, TaskQueue } from "@/common-base-module/async";
import { LogUtils } from "@/common-base-module/log";
import { URLRouter } from "@/url-dispatcher/url-router";
import { UrlUtils } from "@/url-dispatcher/url-utils";
import { BaseComponent } from "../base-component";
import { TopPanelBuilder } from "../sheet/top-panel-builder";
import { focusedInput } from "../text-input/focused-input";
import { AboveKeyboard } from "../views/keyboard-listener-view";
import { KivOverlayDialog, OverlayHost } from "./kiv-overlay";
import { type RouteOptions, type RouteRecord, Stack, TransitionType, UniqueKey } from "./route";

const defaultMask = 0x33000000;
/** A keyboard that never reports its end must not hold a page for ever. */
const keyboardWaitLimit = 1000;

const transitions = {
  [TransitionType.none]: "none",
  [TransitionType.inFromBottom]: "fromBottom",
  [TransitionType.ordinary]: "ordinary",
} as const;

export interface InitialRoute extends RouteOptions {
  page: ReactElement;
}

export interface SheetOptions {
  backgroundColor?: RouteOptions["backgroundColor"];
  justifyContent?: RouteOptions["justifyContent"];
  enableBackgroundAnimation?: boolean | undefined;
  dismissWhenTouchOutside?: boolean | undefined;
}

export interface DialogOptions {
  dialogMaskBg?: RouteOptions["backgroundColor"];
  alignItems?: RouteOptions["alignItems"];
  autoBlurText?: boolean | undefined;
  routeName?: string | undefined;
  dismissWhenTouchOutside?: boolean | undefined;
  _innerKey?: string | undefined;
}

let gNavigator: KIVNavigator | undefined;

function mounted(): KIVNavigator {
  if (!gNavigator) throw new Error("KIVNavigator: no navigator is mounted");
  return gNavigator;
}

const sameRoute = (routeName: string | undefined, name: string) =>
  routeName !== undefined && UrlUtils.getUrlPath(routeName).toLowerCase() === UrlUtils.getUrlPath(name).toLowerCase();

/**
 * The one stack of everything that covers the screen: pages, dialogs, sheets, tips and toasts. Whoever opens a route
 * gets a promise of the value that the route is closed with; no value means that the user went back.
 */
export class KIVNavigator extends BaseComponent<{ initialRoute: InitialRoute }> {
  /** Routes have come or gone. */
  static readonly routesObserver = new Subject<void>();
  readonly stack = new Stack<RouteRecord>();
  readonly queue = new TaskQueue();
  private _waitKeyboardHidden: Completer<void> | undefined;
  /** routes that are off the stack and still on their way out, by the key of the route they lay on */
  private leaving: { record: RouteRecord; above: string | undefined }[] = [];
  /** routes shown without their way in */
  private readonly still = new Set<string>();

  constructor(props: { initialRoute: InitialRoute }) {
    super(props);
    this._firstPush(props.initialRoute);
    keyboardListener
      .subscribe(({ visible }) => {
        if (!visible) this.endKeyboardWait();
      })
      .addToDisposableBag(this);
  }

  // ------------------------------------------------------------ what the client calls

  static navigateToPage<T = any>(page: ReactElement | string, options: RouteOptions = {}): Promise<T | undefined> {
    return mounted()._push<T>(page, options);
  }

  static pop(result?: unknown, animation = true, fromEdgeGesture = false): void {
    if (KivOverlayDialog.hasOpenedOverlayDialog) {
      const navigator = mounted();
      if (navigator.stack.peek()?.autoBlurText !== false) navigator.waitKeyboardHiddenIfNeed();
      KivOverlayDialog.hide();
      return;
    }
    KIVNavigator.popWithFinishCallback({ options: result, animation, fromEdgeGesture });
  }

  static popWithFinishCallback(
    args: { options?: unknown; animation?: boolean; fromEdgeGesture?: boolean } = {},
  ): Promise<void> {
    return mounted()._pop(args.options, args.animation ?? true, args.fromEdgeGesture ?? false);
  }

  /** Goes back to the route of that name; opens the URL, or the name itself, when it isn't on the stack. */
  static popUntil(routeName: string, url?: string): Promise<void> {
    return mounted()._popUntil(routeName, url);
  }

  /**
   * Closes this one route wherever it stands, and nothing else. What closes by itself (toasts, loading dialogs) may
   * have been covered by a page meanwhile, or may be gone already.
   */
  static removeRoute(innerKey: string, result?: unknown, animation = true): Promise<void> {
    return mounted()._removeRoute(innerKey, result, animation);
  }

  static getAllRoutes(): RouteRecord[] {
    return gNavigator?.stack.displayAll() ?? [];
  }

  static showDialog<T = any>(view: ReactElement, options: DialogOptions = {}): Promise<T | undefined> {
    return KIVNavigator.navigateToPage<T>(<AboveKeyboard>{view}</AboveKeyboard>, {
      transitionType: TransitionType.none,
      backgroundColor: options.dialogMaskBg || defaultMask,
      enableBackgroundAnimation: true,
      justifyContent: "center",
      alignItems: options.alignItems || "stretch",
      autoBlurText: options.autoBlurText,
      routeName: options.routeName,
      dismissWhenTouchOutside: options.dismissWhenTouchOutside,
      _innerKey: options._innerKey,
    });
  }

  static showBottomSheet<T = any>(view: ReactElement, options: SheetOptions = {}): Promise<T | undefined> {
    return KIVNavigator.navigateToPage<T>(<AboveKeyboard>{view}</AboveKeyboard>, {
      transitionType: TransitionType.inFromBottom,
      backgroundColor: options.backgroundColor ?? defaultMask,
      justifyContent: options.justifyContent ?? "flex-end",
      enableBackgroundAnimation: options.enableBackgroundAnimation ?? true,
      dismissWhenTouchOutside: options.dismissWhenTouchOutside ?? true,
    });
  }

  static showTopSheet<T = any>(view: ReactElement, options: { offsetY?: number } = {}): Promise<T | undefined> {
    return KIVNavigator.navigateToPage<T>(<TopPanelBuilder offsetY={options.offsetY ?? 0}>{view}</TopPanelBuilder>, {
      transitionType: TransitionType.none,
      justifyContent: "flex-start",
      dismissWhenTouchOutside: true,
    });
  }

  // ------------------------------------------------------------ pushes and pops, one at a time

  private _firstPush(route: InitialRoute): void {
    this.stack.push(this.createRecord(route.page, route));
    this.still.add(this.stack.peek()!.key);
  }

  private createRecord(page: ReactElement, options: RouteOptions): RouteRecord {
    return {
      ...options,
      page,
      _innerKey: options._innerKey ?? UniqueKey(),
      key: UniqueKey(),
      completer: new Completer<any>(),
    };
  }

  private _push<T>(page: ReactElement | string, options: RouteOptions): Promise<T | undefined> {
    const byUrl = typeof page === "string";
    const record = this.createRecord(byUrl ? URLRouter.actionToPage(page) : page, {
      ...options,
      routeName: options.routeName ?? (byUrl ? UrlUtils.getUrlPath(page) : undefined),
    });
    this.queue.schedule(() => {
      // a message outlasts the page that it came from, but doesn't hide a new question
      const isPage = !record.passThrough && record.backgroundColor === undefined;
      const floating = isPage ? this.floatingRoutes() : [];
      for (const _route of floating) this.stack.pop();
      if (options.clearStack) {
        for (let route = this.stack.pop(); route; route = this.stack.pop()) route.completer.resolve(undefined);
      } else if (options.replace) {
        // who opened the replaced route waits for the answer of the new one
        const replaced = this.stack.pop();
        if (replaced) record.completer.promise.then(replaced.completer.resolve.bind(replaced.completer));
      }
      for (const route of [record, ...floating.reverse()]) this.stack.push(route);
      return this.commit();
    });
    return record.completer.promise;
  }

  private _pop(result: unknown, animation: boolean, fromEdgeGesture: boolean): Promise<void> {
    LogUtils.d(`KIVNavigator._pop stack size = ${this.stack.size}`);
    return this.inQueue(async () => {
      const [top, below] = this.groundedRoutes();
      if (!top || !below) return;
      // Inside the queue: a page that is opened while the keyboard closes must not be the one that is popped.
      if (!fromEdgeGesture && top.autoBlurText !== false) await this.waitKeyboardHiddenIfNeed();
      this.take(top, result, animation);
      await this.commit();
    });
  }

  private async _popUntil(routeName: string, url?: string): Promise<void> {
    let found = false;
    await this.inQueue(async () => {
      const routes = this.groundedRoutes();
      const index = routes.findIndex((route) => sameRoute(route.routeName, routeName));
      found = index >= 0;
      if (index <= 0) return;
      await this.waitKeyboardHiddenIfNeed();
      for (const [position, route] of routes.slice(0, index).entries()) this.take(route, undefined, position === 0);
      await this.commit();
    });
    if (!found) this._push(url ?? routeName, {});
  }

  private _removeRoute(innerKey: string, result: unknown, animation: boolean): Promise<void> {
    return this.inQueue(async () => {
      const routes = this.stack.displayAll();
      const route = routes.find((record) => record._innerKey === innerKey);
      if (!route || route === routes.at(-1)) return;
      if (route === this.groundedRoutes()[0] && route.autoBlurText !== false) await this.waitKeyboardHiddenIfNeed();
      this.take(route, result, animation);
      await this.commit();
    });
  }

  /** The toasts that lie above everything else, from the top down. */
  private floatingRoutes(): RouteRecord[] {
    const routes = this.stack.displayAll();
    const ground = routes.findIndex((route) => !route.passThrough);
    return routes.slice(0, ground);
  }

  /** From the top down, without toasts: whoever leaves means the page, not the message over it. */
  private groundedRoutes(): RouteRecord[] {
    return this.stack.displayAll().filter((route) => !route.passThrough);
  }

  /** Takes a route off the stack and answers its opener. */
  private take(route: RouteRecord, result: unknown, animation: boolean): void {
    const routes = this.stack.displayAll();
    const position = routes.indexOf(route);
    if (position < 0) return;
    for (let count = 0; count <= position; count++) this.stack.pop();
    for (const above of routes.slice(0, position).reverse()) this.stack.push(above);
    if (animation) this.leaving.push({ record: route, above: routes[position + 1]?.key });
    route.completer.resolve(result);
  }

  private inQueue(task: () => Promise<void>): Promise<void> {
    const done = new Completer<void>();
    this.queue.schedule(() => task().finally(() => done.resolve()));
    return done.promise;
  }

  private commit(): Promise<void> {
    return new Promise((resolve) =>
      this.setState({}, () => {
        resolve();
        KIVNavigator.routesObserver.next();
      }),
    );
  }

  // ------------------------------------------------------------ keyboard and system back

  /** Blurs the focused input and waits until the keyboard has closed. All who wait share one wait. */
  waitKeyboardHiddenIfNeed(): Promise<void> {
    focusedInput.current?.blur();
    if (!keyboardListener.value.visible) return Promise.resolve();
    if (!this._waitKeyboardHidden) {
      this._waitKeyboardHidden = new Completer<void>();
      const limit = setTimeout(() => this.endKeyboardWait(), keyboardWaitLimit);
      this._waitKeyboardHidden.promise.then(() => clearTimeout(limit));
    }
    return this._waitKeyboardHidden.promise;
  }

  private endKeyboardWait(): void {
    const wait = this._waitKeyboardHidden;
    this._waitKeyboardHidden = undefined;
    wait?.resolve();
  }

  private readonly onSystemBack = () => {
    const floating = this.floatingRoutes();
    for (const route of floating) this._removeRoute(route._innerKey, undefined, true);
    if (floating.length === 0) KIVNavigator.pop();
  };

  // ------------------------------------------------------------ drawing

  private removeLeaving(record: RouteRecord): void {
    this.leaving = this.leaving.filter((entry) => entry.record !== record);
    this.requestRender();
  }

  private renderRoute(record: RouteRecord, active: boolean, closing: boolean): ReactNode {
    const { justifyContent = "flex-start", alignItems = "stretch" } = record;
    const still = this.still.has(record.key) && !closing;
    const isPage = record.backgroundColor === undefined && record.transitionType !== TransitionType.none;
    // dialogs and toasts stay in their place, and fade
    const floats =
      record.transitionType === TransitionType.none && (record.backgroundColor !== undefined || record.passThrough);
    return (
      <NavigatorItem
        key={record.key}
        active={active}
        closing={closing}
        transition={still ? "none" : floats ? "fade" : transitions[record.transitionType ?? TransitionType.ordinary]}
        maskColor={record.backgroundColor}
        passThrough={record.passThrough}
        onBack={this.onSystemBack}
        onTouchOutside={record.dismissWhenTouchOutside && !closing ? () => KIVNavigator.pop() : undefined}
        onClosed={() => this.removeLeaving(record)}
        style={{ justifyContent, alignItems, ...(isPage ? { overflow: "hidden" } : undefined) }}
      >
        {record.page}
      </NavigatorItem>
    );
  }

  override render(): ReactNode {
    const routes = this.stack.displayAll().reverse();
    const active = routes.findLast((route) => !route.passThrough) ?? routes.at(-1);
    const items: ReactNode[] = [];
    const addLeaving = (above: string | undefined) => {
      for (const { record } of this.leaving.filter((entry) => entry.above === above)) {
        items.push(this.renderRoute(record, false, true));
        addLeaving(record.key);
      }
    };
    for (const route of routes) {
      items.push(this.renderRoute(route, route === active, false));
      addLeaving(route.key);
    }
    return (
      <View style={{ flex: 1 }}>
        {items}
        <OverlayHost />
      </View>
    );
  }

  override componentDidMount(): void {
    super.componentDidMount();
    gNavigator = this;
  }

  override componentWillUnmount(): void {
    super.componentWillUnmount();
    if (gNavigator === this) gNavigator = undefined;
  }
}
