import { host } from "@host";
import { LogUtils } from "@/common-base-module/log";
import { AppInfo } from "./app-info";
import { KivPlatformMix } from "./native/kiv-platform-mix";
import { sharedPreferences } from "./preferences";

export enum ServerEnvType {
  dev = 0,
  test = 1,
  normal = 2,
}

const PREF_GUID = "guid";
const PREF_API_ENV = "apiEnv";
const REGIN_API_OBJ = "reginApiObj";

const PLATFORM_NAMES = { android: "Android", ios: "iOS", ohos: "OHOS" };

/**
 * Settings of the other environments have a prefix ("testApiHost"). Where such a setting is missing, the production one
 * is used.
 */
const SETTING_PREFIXES = { [ServerEnvType.dev]: "dev", [ServerEnvType.test]: "test", [ServerEnvType.normal]: "" };

const withoutScheme = (address: string) => address.replace(/^https?:\/\//, "").replace(/\/.*$/, "");

/** The service's addresses, and how this device identifies itself to it. */
export class Environment {
  private _serverEnvType = ServerEnvType.normal;
  private _serverScheme = "";
  private _serverHostname = "";
  private _serverNormalHostname = "";
  private _serverGlobalHostname = "";
  private _mallHostname = "";
  private _guid = "";
  private _appUA: string | undefined;
  private _hasInit = false;

  constructor() {
    this._setupApiEnv();
  }

  async init(): Promise<void> {
    if (this._hasInit) return;
    let guid = sharedPreferences.getString(PREF_GUID);
    if (!guid) {
      guid = String(Date.now());
      sharedPreferences.setString(PREF_GUID, guid);
      // a full disk must not keep the app from starting
      await sharedPreferences.commit().catchIgnore();
    }
    this._guid = guid;
    this._serverEnvType = sharedPreferences.getInt(PREF_API_ENV) ?? ServerEnvType.normal;
    this._setupApiEnv();
    this.initReginApiObj();
    this._hasInit = true;
  }

  get serverEnvType(): ServerEnvType {
    return this._serverEnvType;
  }

  get serverHostScheme(): string {
    return this._serverScheme;
  }

  /** the API host in use: the normal one, the global one or a region's */
  get serverHostName(): string {
    return this._serverHostname;
  }

  /** serves sign-in and the choice of a region; empty where there are no regions */
  get serverGlobalHostname(): string {
    return this._serverGlobalHostname;
  }

  get mallHostname(): string {
    return this._mallHostname;
  }

  get guid(): string {
    return this._guid;
  }

  get isGlobalEnv(): boolean {
    return this._serverHostname !== "" && this._serverHostname === this._serverGlobalHostname;
  }

  get isNormalEnv(): boolean {
    return this._serverHostname === this._serverNormalHostname;
  }

  /** Describes the client to the service. Built at its first use and not changed after that. */
  appUA(): string {
    this._appUA ??= `VN=${AppInfo.appVersion}&OS=${PLATFORM_NAMES[host.platform]}&OSV=${AppInfo.osVersion}&guid=${this._guid}&${AppInfo.pluginInfo?.pluginDisplayInfo ?? ""}`;
    return this._appUA;
  }

  /** Uses the region's host that was stored at an earlier sign-in. */
  initReginApiObj(): void {
    const text = sharedPreferences.getString(REGIN_API_OBJ);
    if (!text) return;
    try {
      const { hostName } = JSON.parse(text);
      if (typeof hostName === "string" && hostName) this._serverHostname = hostName;
    } catch (error) {
      LogUtils.e("Environment.initReginApiObj error = ", error);
    }
  }

  /** REST requests use the new host only after a restart or after `init()` of `kivNetDelegate`. */
  async setReginApiObj(hostName: string): Promise<void> {
    this._serverHostname = hostName;
    await this.storeRegion(hostName, JSON.stringify({ hostName }));
  }

  /** Goes back to the global host, where the user chooses a region. */
  clearReginApiObj(): Promise<void> {
    this._setupApiEnv();
    return this.setReginApiObj(this._serverGlobalHostname || this._serverNormalHostname);
  }

  /** Forgets the region and goes back to the normal host. */
  async clearReginApiObjForce(): Promise<void> {
    this._setupApiEnv();
    await this.storeRegion("", "");
  }

  private async storeRegion(hostName: string, stored: string): Promise<void> {
    await KivPlatformMix.setRegionHost(hostName);
    sharedPreferences.setString(REGIN_API_OBJ, stored);
    await sharedPreferences.commit();
  }

  private setting(name: "apiHost" | "globalApiHost" | "mallHost"): string {
    const prefix = SETTING_PREFIXES[this._serverEnvType];
    const own = prefix && host.settings[prefix + name[0]!.toUpperCase() + name.slice(1)];
    return own || host.settings[name] || "";
  }

  /** Reads the settings of the environment in use. */
  _setupApiEnv(): void {
    const api = this.setting("apiHost");
    this._serverScheme = api.startsWith("http://") ? "http" : "https";
    this._serverNormalHostname = withoutScheme(api);
    this._serverHostname = this._serverNormalHostname;
    this._serverGlobalHostname = withoutScheme(this.setting("globalApiHost"));
    this._mallHostname = withoutScheme(this.setting("mallHost"));
  }
}

export const environment = new Environment();
