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

/** What the host reports at start. The root component fills it before anything else runs. */
export class AppInfo {
  /** the host's version, as "2.4.0.0000" */
  static appVersion = "";
  static osVersion = "";
  /** the plugin's own directory, where its manifest lies */
  static pwd = "";
  static launchGrayFlag: unknown;
  /** the plugin draws under Android's status bar */
  static androidFullScreen = false;
  /** undefined until the manifest has been read, or if there is none */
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
