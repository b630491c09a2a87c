import { NavigatorItem, type NavigatorItemProps, View } from "@host";
import { Fragment, type ReactElement, type ReactNode } from "react";
import { Subject } from "rxjs";
import { AppState } from "@/base-business/app-state";
import { keyboardListener } from "@/base-business/native/keyboard-listener";
import { OwnRoute } from "@/bloc/own-route";
import { Completer, TaskQueue } from "@/common-base-module/async";
import { LogUtils } from "@/common-base-module/log";
import { URLRouter } from "@/url-dispatcher/url-router";
import { UrlUtils } from "@/url-dispatcher/url-utils";
import { BaseComponent } from "../base-component";
import { TopPanelBuilder } from "../sheet/top-panel-builder";
import { focusedInput } from "../text-input/focused-input";
import { AboveKeyboard, KeyboardConcerns } from "../views/keyboard-listener-view";
import { KivOverlayDialog, OverlayDialogSlot, OverlayHost } from "./kiv-overlay";
import { type RouteOptions, type RouteRecord, TransitionType, UniqueKey } from "./route";
import { RouteBoundary } from "./route-boundary";
import { isPage, RouteLayers, type WayOut } from "./route-layers";

const defaultMask = 0x33000000;
/** Milliseconds to wait for the keyboard to close, in case the host never reports it. */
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
  dismissWhenTouchOutside?: RouteOptions["dismissWhenTouchOutside"];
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
 * The stack of everything that covers the screen: pages, dialogs, sheets, tips and toasts. Opening a route gives a
 * promise of the value with which it is closed; undefined means that the user went back.
 */
export class KIVNavigator extends BaseComponent<{ initialRoute: InitialRoute }> {
  /** Emits when routes were opened or closed. */
  static readonly routesObserver = new Subject<void>();
  private readonly layers = new RouteLayers();
  readonly queue = new TaskQueue();
  private _waitKeyboardHidden: Completer<void> | undefined;
  /** the route that waits for the keyboard to close before it is removed; it takes no taps meanwhile */
  private aboutToLeave: RouteRecord | undefined;
  /** keys of routes that appear without an animation */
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

  static navigateToPage<T = unknown>(page: ReactElement | string, options: RouteOptions = {}): Promise<T | undefined> {
    return mounted()._push<T>(page, options);
  }

  static pop(result?: unknown, animation = true, fromEdgeGesture = false): void {
    if (KivOverlayDialog.isOnTopPage) {
      const navigator = mounted();
      if (navigator.layers.grounded[0]?.autoBlurText !== false) navigator.waitKeyboardHiddenIfNeed();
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

  /**
   * Goes back to the route with this name. If there is none, `url`, or the name itself as a URL, takes the place of the
   * top page, which is done with: nobody should come back to it.
   */
  static popUntil(routeName: string, url?: string): Promise<void> {
    return mounted()._popUntil(routeName, url);
  }

  /** Closes everything above this route, for a page that something else leads back to. */
  static async returnTo(innerKey: string): Promise<void> {
    await mounted().closeAbove((route) => route._innerKey === innerKey);
  }

  /** Closes only this route, wherever it is on the stack. Views and BLoCs call `closePageOf` instead. */
  static removeRoute(innerKey: string, result?: unknown, animation = true): Promise<void> {
    return mounted()._removeRoute(innerKey, result, animation);
  }

  /** Runs a task once everything has opened or closed that was asked to before. */
  static inTurn(task: () => void): void {
    gNavigator?.queue.schedule(task);
  }

  static getAllRoutes(): RouteRecord[] {
    return [...(gNavigator?.layers.open ?? [])];
  }

  static showDialog<T = unknown>(view: ReactElement, options: DialogOptions = {}): Promise<T | undefined> {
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

  static showBottomSheet<T = unknown>(view: ReactElement, options: SheetOptions = {}): Promise<T | undefined> {
    return KIVNavigator.navigateToPage<T>(<AboveKeyboard>{view}</AboveKeyboard>, {
      transitionType: TransitionType.inFromBottom,
      backgroundColor: options.backgroundColor ?? defaultMask,
      enableBackgroundAnimation: options.enableBackgroundAnimation ?? true,
      justifyContent: options.justifyContent ?? "flex-end",
      dismissWhenTouchOutside: options.dismissWhenTouchOutside ?? true,
    });
  }

  static showTopSheet<T = unknown>(view: ReactElement, options: { offsetY?: number } = {}): Promise<T | undefined> {
    return KIVNavigator.navigateToPage<T>(<TopPanelBuilder offsetY={options.offsetY ?? 0}>{view}</TopPanelBuilder>, {
      transitionType: TransitionType.none,
      backgroundColor: 0,
      justifyContent: "flex-start",
      dismissWhenTouchOutside: true,
    });
  }

  // ------------------------------------------------------------ opening and closing, one at a time

  private _firstPush(route: InitialRoute): void {
    const record = this.createRecord(route.page, route);
    this.layers.push(record);
    this.still.add(record.key);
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
      routeName: options.routeName ?? (byUrl ? page : undefined),
    });
    this.queue.schedule(() => {
      // otherwise the keyboard would still type into the page below
      if (!record.passThrough && record.autoBlurText !== false) focusedInput.current?.blur();
      if (options.clearStack) this.succeed(record, this.layers.grounded);
      else if (options.replace) this.succeed(record, this.layers.grounded.slice(0, 1));
      this.layers.push(record);
      return this.commit();
    });
    return record.completer.promise;
  }

  /** Removes the routes that the new one replaces. */
  private succeed(record: RouteRecord, replaced: RouteRecord[]): void {
    this.layers.remove(replaced, record.transitionType === TransitionType.none ? undefined : "covered");
    const [top, ...others] = replaced;
    // the opener of the replaced route gets the new route's answer
    if (top && record.replace) record.completer.promise.then((result) => top.completer.resolve(result));
    else top?.completer.resolve(undefined);
    for (const route of others) route.completer.resolve(undefined);
  }

  private _pop(result: unknown, animation: boolean, fromEdgeGesture: boolean): Promise<void> {
    LogUtils.d(`KIVNavigator._pop stack size = ${this.layers.open.length}`);
    return this.inQueue(async () => {
      const [top, below] = this.layers.grounded;
      if (!top || !below) return;
      // Decided inside the queue: a page that is opened while the keyboard closes must not be closed instead.
      if (!fromEdgeGesture && top.autoBlurText !== false) await this.waitToLeave(top);
      await this.close([top], result, animation);
    });
  }

  private async _popUntil(routeName: string, url?: string): Promise<void> {
    const found = await this.closeAbove((route) => sameRoute(route.routeName, routeName));
    if (!found) this._push(url ?? routeName, { replace: this.layers.grounded.length > 1 });
  }

  /** Answers whether there is such a route. */
  private async closeAbove(isMeant: (route: RouteRecord) => boolean): Promise<boolean> {
    let found = false;
    await this.inQueue(async () => {
      const routes = this.layers.grounded;
      const index = routes.findIndex(isMeant);
      found = index >= 0;
      if (index <= 0) return;
      await this.waitToLeave(routes[0]!);
      await this.close(routes.slice(0, index), undefined, true);
    });
    return found;
  }

  private _removeRoute(innerKey: string, result: unknown, animation: boolean): Promise<void> {
    return this.inQueue(async () => {
      const { open, grounded } = this.layers;
      const route = open.find((record) => record._innerKey === innerKey);
      if (!route || route === open.at(-1)) return;
      // a route that floats above a page closes the keyboard only if `autoBlurText` says so
      const closesKeyboard = route === grounded[0] ? route.autoBlurText !== false : route.autoBlurText;
      if (closesKeyboard) await this.waitToLeave(route);
      await this.close([route], result, animation);
    });
  }

  /** Removes routes and answers their openers. */
  private async close(routes: RouteRecord[], result: unknown, animation: boolean): Promise<void> {
    this.layers.remove(routes, animation ? "moves" : undefined);
    for (const route of routes) route.completer.resolve(result);
    await this.commit();
    if (routes.some(isPage)) AppState.returnObserver.next();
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

  /** Takes the focus from the input and waits until the keyboard has closed. Simultaneous calls share one wait. */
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

  /** Waits for the keyboard. The route takes no taps meanwhile, since a second tap would also close the page below. */
  private async waitToLeave(route: RouteRecord): Promise<void> {
    const keyboardHidden = this.waitKeyboardHiddenIfNeed();
    if (this._waitKeyboardHidden) {
      this.aboutToLeave = route;
      this.requestRender();
    }
    await keyboardHidden;
    this.aboutToLeave = undefined;
  }

  private endKeyboardWait(): void {
    const wait = this._waitKeyboardHidden;
    this._waitKeyboardHidden = undefined;
    wait?.resolve();
  }

  private readonly onSystemBack = () => {
    const { floating } = this.layers;
    for (const route of floating) this._removeRoute(route._innerKey, undefined, true);
    if (floating.length === 0) KIVNavigator.pop();
  };

  // ------------------------------------------------------------ drawing

  private readonly forget = (record: RouteRecord): void => {
    this.layers.forget(record);
    this.requestRender();
  };

  private renderRoute(record: RouteRecord, active: boolean, wayOut: WayOut | undefined): ReactNode {
    const { justifyContent = "flex-start", alignItems = "stretch", dismissWhenTouchOutside: touchOutside } = record;
    // close this route only: a second tap may come while the first one waits for the keyboard
    const leave = () => KIVNavigator.removeRoute(record._innerKey);
    return (
      <NavigatorItem
        active={active}
        closing={!!wayOut}
        transition={wayOut === "covered" ? "stay" : this.transitionOf(record, !!wayOut)}
        maskColor={record.backgroundColor}
        enableBackgroundAnimation={record.enableBackgroundAnimation}
        enableGestureRecognizer={record.enableGestureRecognizer ?? true}
        // OpenHarmony asks no page otherwise, and would close it with unsaved work
        ohosWillPop
        passThrough={record.passThrough}
        onBack={this.onSystemBack}
        onTouchOutside={touchOutside === true ? leave : touchOutside || undefined}
        onClosed={() => this.forget(record)}
        style={{
          justifyContent,
          alignItems,
          overflow: isPage(record) ? "hidden" : undefined,
          pointerEvents: record === this.aboutToLeave ? "none" : undefined,
        }}
      >
        <KeyboardConcerns value={active || !!record.passThrough}>
          <OwnRoute value={record._innerKey}>
            <RouteBoundary route={record} onLeave={record === this.layers.open.at(-1) ? undefined : leave} />
          </OwnRoute>
        </KeyboardConcerns>
      </NavigatorItem>
    );
  }

  private transitionOf(record: RouteRecord, closing: boolean): NavigatorItemProps["transition"] {
    if (this.still.has(record.key) && !closing) return "none";
    // dialogs and toasts don't move, they fade
    const floats = record.transitionType === TransitionType.none && !isPage(record);
    return floats ? "fade" : transitions[record.transitionType ?? TransitionType.ordinary];
  }

  override render(): ReactNode {
    const { drawn, open, grounded } = this.layers;
    const active = grounded[0] ?? open[0];
    return (
      <View style={{ flex: 1 }}>
        {drawn.map(({ record, wayOut }) => (
          <Fragment key={record.key}>
            {this.renderRoute(record, record === active, wayOut)}
            <OverlayDialogSlot active={record === active} />
          </Fragment>
        ))}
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
