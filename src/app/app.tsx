/*
 * Starts the client and draws its pages once it is ready. The constructor first sets up what needs
 * no waiting, then launches the asynchronous part without awaiting it, so an empty view is drawn
 * in the meantime. When that part is done, it sets a flag and forces a redraw, which picks the
 * first page and mounts the navigator. Only then are waiting URLs opened. The route modules are
 * imported just for their side effects.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { AppInfo, PluginInfo } from "@/base-business/app-info";
import { environment } from "@/base-business/environment";
import { bugly } from "@/base-business/native/bugly";
import { pluginManager } from "@/base-business/plugin/plugin-manager";
import { sharedPreferences } from "@/base-business/preferences";
import { RuntimeConstantsManager } from "@/base-business/runtime-constants";
import { BaseComponent, setComponentErrorHandler } from "@/base-ui/base-component";
import { type InitialRoute, KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { TextInputSurfaces } from "@/base-ui/text-input/text-input-surfaces";
import { tellFailure } from "@/base-ui/toast/tell-failure";
import { LogLevel, LogUtils } from "@/common-base-module/log";
import { userSteps } from "@/common-base-module/user-steps";
import { restoreDeveloperTools } from "@/debug/developer-tools";
import { openInClinic } from "@/home/clinic-change/open-in-clinic";
import { kivNetDelegate } from "@/net/kiv-net-delegate";
import { watchForOutage } from "@/notifications/announcement/outage-watch";
import { NotificationListenView } from "@/notifications/banners/notification-listen-view";
import { bootLoader } from "@/shared/boot/boot-loader";
import { removeTracesAtSignOut } from "@/shared/boot/sign-out-traces";
import { ThemeManager } from "@/theme/theme-manager";
import { urlDispatcher } from "@/url-dispatcher/url-dispatcher";
import { URLProtocols } from "@/url-dispatcher/url-protocols";
import { URLRouter } from "@/url-dispatcher/url-router";
import { userCenter } from "@/user-center/user-center";
import "./routes/demo-routes";
import "./routes/route-table";
import "./routes/unknown-url";

export interface StartProps {
  logLevel?: LogLevel;
  appVersion?: string;
  osVersion?: string;
  /** root directory of the running build */
  pwd?: string;
  launchGrayFlag?: unknown;
  androidFullScreen?: boolean;
}

/** The root component: starts the client and draws its one navigator. */
export class App extends BaseComponent<StartProps> {
  /**
   * A plain field, not state, so a change has no effect on screen until setState is called.
   */
  private _initCompleted = false;
  /**
   * set at the first layout after the start, so that onAppShow is called once
   */
  private _hasNotifyAppShow = false;
  /**
   * chosen at the first complete render and then kept, even if the employee signs in or out later
   */
  private initialRoute: InitialRoute | undefined;

  constructor(props: StartProps) {
    super(props);
    LogUtils.d(`App.start param = ${JSON.stringify(props)}`);
    // Must come first: _initAsync reads the manifest from AppInfo.pwd before its first await.
    this._preInitSync();
    this._initAsync();
  }

  private _preInitSync(): void {
    const { appVersion = "", osVersion = "", pwd = "", launchGrayFlag, androidFullScreen, logLevel } = this.props;
    AppInfo.init(appVersion, osVersion, pwd, launchGrayFlag, androidFullScreen);
    LogUtils.setLogLevel(logLevel ?? LogLevel.WARNING);
    userSteps.tell = tellFailure;
    setComponentErrorHandler((error, errorInfo) => {
      // The thrown value need not be an Error, so the stack may be missing and is then sent as an
      // empty string.
      bugly.postCatchedException("ComponentError", String(errorInfo ?? ""), (error as Error | undefined)?.stack ?? "");
    });
  }

  /** Starts the client. The order matters, because later steps need the results of earlier ones. */
  private async _initAsync(): Promise<void> {
    // Started here but awaited further down, so that the manifest loads while preferences and
    // environment are being prepared.
    const manifest = this.readManifest();
    await sharedPreferences.load();
    ThemeManager.init();
    await environment.init();
    RuntimeConstantsManager.init();
    // must be loaded before the first request, which sends the client's version
    await manifest;
    await userCenter.init();
    kivNetDelegate.init();
    pluginManager.init();
    removeTracesAtSignOut();
    bootLoader.onAppStart();
    new NotificationListenView();

    // Must be set before setState, because render checks it. The callback runs after that render,
    // when the navigator is mounted.
    this._initCompleted = true;
    this.setState({}, () => {
      // URLs that arrived earlier are opened now, because there was no page before
      urlDispatcher.connect(openInClinic);
      bootLoader.onNavigatorReady();
      watchForOutage();
      restoreDeveloperTools();
    });
  }

  /**
   * Signed out leads to LOGIN, signed in with a clinic to KIVURL_HOME, and signed in without one
   * to CLINIC_CHANGE. Needs userCenter.init to have finished.
   */
  private firstRoute(): InitialRoute {
    const { KIVURL_HOME, CLINIC_CHANGE, LOGIN } = URLProtocols;
    // the application may have been closed before a clinic was chosen
    const first = !userCenter.isLogin() ? LOGIN : userCenter.clinic ? KIVURL_HOME : CLINIC_CHANGE;
    return { page: URLRouter.actionToPage(first), routeName: first };
  }

  private async readManifest(): Promise<void> {
    const manifest = await pluginManager.loadPluginInfoFromRootDir(AppInfo.pwd).catchIgnore();
    // A manifest that can't be loaded doesn't stop the start; AppInfo.pluginInfo is then left as
    // it was.
    if (!manifest) return;
    const { name = "", version = "", timestamp = "", repoTag = "" } = manifest;
    AppInfo.pluginInfo = new PluginInfo(name, version, timestamp, repoTag);
  }

  /**
   * An arrow function, so that `this` still refers to the component when the view calls it. Layout
   * can happen again, for example when the size changes, and later calls return at once.
   */
  private readonly onLayout = () => {
    if (this._hasNotifyAppShow || !this._initCompleted) return;
    this._hasNotifyAppShow = true;
    bootLoader.onAppShow();
  };

  /**
   * Draws a placeholder without onLayout until the start is complete, so onAppShow waits for the
   * real content.
   */
  override render(): ReactNode {
    if (!this._initCompleted) return <View style={{ flex: 1 }} />;
    // decided as late as possible, because until now a refused token could sign the employee out without opening the
    // sign-in page
    this.initialRoute ??= this.firstRoute();
    return (
      <View style={{ flex: 1 }} onLayout={this.onLayout}>
        <KIVNavigator initialRoute={this.initialRoute} />
        <TextInputSurfaces />
      </View>
    );
  }
}
