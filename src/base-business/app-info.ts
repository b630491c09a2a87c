/** The identity of the running build, from its manifest. */
export class PluginInfo {
  constructor(
    readonly name: string,
    readonly version: string,
    /** when it was built */
    readonly timestamp: string,
    readonly repoTag: string,
  ) {}

  get pluginDisplayInfo(): string {
    return `name=${this.name}&version=${this.version}&timestamp=${this.timestamp}&repoTag=${this.repoTag}`;
  }
}

/** What the host told at start. Filled by the root component before anything else runs. */
export class AppInfo {
  /** the host's version, as "2.4.0.0000" */
  static appVersion = "";
  static osVersion = "";
  /** the plugin's own directory, without which it can't find its manifest */
  static pwd = "";
  static launchGrayFlag: unknown;
  /** the plugin draws under Android's status bar */
  static androidFullScreen = false;
  /** absent until the manifest has been read, and without a manifest */
  static pluginInfo: PluginInfo | undefined;

  static init(
    appVersion: string,
    osVersion: string,
    pwd: string,
    launchGrayFlag?: unknown,
    androidFullScreen = false,
  ): void {
    AppInfo.appVersion = appVersion;
    AppInfo.osVersion = osVersion;
    AppInfo.pwd = pwd;
    AppInfo.launchGrayFlag = launchGrayFlag;
    AppInfo.androidFullScreen = androidFullScreen;
  }
}
