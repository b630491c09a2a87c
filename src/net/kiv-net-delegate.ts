import { firstValueFrom, Subject } from "rxjs";
import { AppInfo } from "@/base-business/app-info";
import { environment, type ServerEnvType } from "@/base-business/environment";
import { DeviceLoginFailure, DeviceLoginSuccess, eventCenter } from "@/base-business/event-center";
import { sharedPreferences } from "@/base-business/preferences";
import { LoginEventType, type SessionKeeper, session } from "@/base-business/session";
import { Completer, delayed } from "@/common-base-module/async";
import { KIVDeviceLoginError } from "@/common-base-module/errors";
import { LogUtils } from "@/common-base-module/log";
import { maskSecrets } from "@/common-base-module/mask";
import { isRefused } from "./refusal";
import { type ApiReply, requireOk, sendRequest } from "./request";
import { SignService } from "./sign-service";

/** The preference in which the user center stores, as a text, when it last saved a token. */
export const kPreferencesGetTokenDate = "tokenDate";
const PREF_GRAY_FLAG = "grayFlag";
const TOKEN_HEADER = "x-app-token";
const TOKEN_RENEWAL = 24 * 60 * 60 * 1000;
const RENEWAL_RETRY = 60 * 60 * 1000;
/** How many milliseconds other requests wait for a token renewal that doesn't end. */
const RENEWAL_PATIENCE = 3000;

/** Adds to each request what it needs: address, token, signature. Also signs the device in and renews the token. */
export class KivNetDelegate {
  private _prefixUrl: string | undefined;
  private _currentServerEnvType: ServerEnvType | undefined;
  private isProcessInvalidateToken = false;
  private nextRenewal = 0;
  private renewal: Promise<void> | undefined;

  /** Emits when the gateway answers that the service behind it can't be reached (status 502 to 504). */
  readonly unavailableObserver = new Subject<void>();
  /** Emits when the service refuses something because the employee lacks the right to it. */
  readonly forbiddenObserver = new Subject<void>();

  private readonly deviceLoginPath = "deviceLogin";
  deviceLoginSuccess = false;
  private deviceLoginCompleter: Completer<void> | undefined;

  constructor() {
    session.loginObserver.subscribe((event) => {
      if (event.type === LoginEventType.loginOut) this.clearDeviceLoginStatusForClinicSwitch();
    });
  }

  /** Call it again after the region host has changed. */
  init(): void {
    this._prefixUrl = undefined;
  }

  /** A mark for test groups: sent with every request, and decides which plugin builds are offered. */
  get grayFlag(): string | undefined {
    return sharedPreferences.getString(PREF_GRAY_FLAG);
  }

  get tokenRefreshDate(): Date | undefined {
    const text = sharedPreferences.getString(kPreferencesGetTokenDate);
    const date = new Date(text ?? "");
    return Number.isNaN(date.getTime()) ? undefined : date;
  }

  prefixHost(): string {
    if (this._currentServerEnvType !== environment.serverEnvType) {
      this._currentServerEnvType = environment.serverEnvType;
      this._prefixUrl = undefined;
    }
    this._prefixUrl ??= `${environment.serverHostScheme}://${environment.serverHostName}/api/v2/mobile`;
    return this._prefixUrl;
  }

  /** The push channel's address. */
  pushUrl(): string {
    return `${this.prefixHost().replace(/^http/, "ws")}/push`;
  }

  extraHeaders(url: string): Record<string, string> {
    const token = session.appToken ?? "";
    const signature = SignService.generateSignature(url, token);
    return {
      [tokenHeader(url)]: token,
      APP_UA: environment.appUA(),
      "kiv-client-info": AppInfo.pluginInfo?.repoTag ?? "inside",
      "Content-Type": "application/json",
      // only the token signs a request in; an old cookie must not keep a former sign-in alive
      Cookie: "",
      ...(this.grayFlag && { grayflag: this.grayFlag }),
      ...(signature && { "X-Kiv-Sign": signature.sign, "X-Kiv-Ts": signature.ts }),
    };
  }

  /** Waits until the request may be sent, then answers its headers. */
  async onWillRequest(url: string, method: string): Promise<Record<string, string>> {
    // a renewal may end the old token, and a request sent with that one would be refused
    const renewal = renewsToken(url) ? undefined : this.renewTokenWhenDue();
    if (renewal) await renewal;
    try {
      // a clinic switch cancels the device sign-in that this request waited for, so check again
      while (this.needsDeviceLogin()) await this.signInDevice();
    } catch (error) {
      throw new KIVDeviceLoginError(error, maskSecrets(url), method);
    }
    return this.extraHeaders(url);
  }

  /** Gets every reply, refused ones too, before the caller does. */
  onRsp({ request, rsp }: ApiReply): void {
    // A 401 of the supplies mall doesn't count: it gets the token in another header and refuses for reasons of its own.
    if (rsp.status === 401) void this.signOutForInvalidToken(request.headers[TOKEN_HEADER]);
    else if (rsp.status === 403) this.forbiddenObserver.next();
    else if (rsp.status > 501 && rsp.status < 505 && request.url.startsWith(this.prefixHost()))
      this.unavailableObserver.next();
  }

  /**
   * Signs the device in unless that is done or under way. Every request calls this, so a failed sign-in is tried again
   * once the network is back.
   */
  async signInDevice(): Promise<void> {
    if (this.needsDeviceLogin()) await (this.deviceLoginCompleter ?? this.startDeviceLogin()).promise;
  }

  /** Makes the next request sign the device in again. */
  clearDeviceLoginStatusForClinicSwitch(): void {
    this.deviceLoginSuccess = false;
    this.deviceLoginCompleter?.resolve();
    this.deviceLoginCompleter = undefined;
  }

  /** A global token isn't tied to a clinic yet, so there is no clinic to sign the device in to. */
  private needsDeviceLogin(): boolean {
    return session.isLogin() && !session.isGlobalToken && !this.deviceLoginSuccess;
  }

  private startDeviceLogin(): Completer<void> {
    const completer = new Completer<void>();
    this.deviceLoginCompleter = completer;
    this.deviceLogin().then(
      (reply) => {
        // a clinic switch or a sign-out has cancelled this device sign-in
        if (this.deviceLoginCompleter !== completer) return;
        this.parseGrayFlag(reply.json);
        this.deviceLoginSuccess = true;
        completer.resolve();
        eventCenter.post(new DeviceLoginSuccess());
      },
      (error) => {
        if (this.deviceLoginCompleter !== completer) return;
        // the next request tries again
        this.deviceLoginCompleter = undefined;
        completer.reject(error);
        if (!isRefused(error)) eventCenter.post(new DeviceLoginFailure());
      },
    );
    return completer;
  }

  private async deviceLogin(): Promise<ApiReply> {
    const url = `${this.prefixHost()}/${this.deviceLoginPath}`;
    const body = JSON.stringify({ guid: environment.guid });
    const reply = await sendRequest({ method: "POST", url, headers: this.extraHeaders(url), body });
    this.onRsp(reply);
    requireOk(reply);
    return reply;
  }

  private parseGrayFlag(json: unknown): void {
    const flag = (json as { data?: { grayFlag?: unknown } } | null)?.data?.grayFlag;
    sharedPreferences.setString(PREF_GRAY_FLAG, typeof flag === "string" ? flag : undefined);
  }

  /**
   * Signs out, unless the refused token is an old one: requests that were under way during a clinic switch still carry
   * it.
   */
  private async signOutForInvalidToken(token: string | undefined): Promise<void> {
    await session.tokenChange?.catchIgnore();
    if (this.isProcessInvalidateToken || !token || token !== session.appToken) return;
    this.isProcessInvalidateToken = true;
    try {
      await session.keeper?.logout(true);
    } catch (error) {
      LogUtils.e("KivNetDelegate.signOutForInvalidToken error = ", error);
    } finally {
      this.isProcessInvalidateToken = false;
    }
  }

  /** Starts a renewal when it is due. Answers the running renewal, which never rejects, or undefined. */
  private renewTokenWhenDue(): Promise<void> | undefined {
    const { keeper } = session;
    const now = Date.now();
    const due = Math.max((this.tokenRefreshDate?.getTime() ?? 0) + TOKEN_RENEWAL, this.nextRenewal);
    if (keeper && session.isLogin() && now >= due) {
      this.nextRenewal = now + RENEWAL_RETRY;
      const renewal = this.renewToken(keeper);
      session.expectToken(renewal);
      this.renewal = Promise.race([renewal, firstValueFrom(delayed(RENEWAL_PATIENCE))]).then(() => {
        this.renewal = undefined;
      });
    }
    return this.renewal;
  }

  private async renewToken(keeper: SessionKeeper): Promise<void> {
    try {
      await keeper.refreshToken();
      sharedPreferences.setString(kPreferencesGetTokenDate, String(new Date()));
    } catch (error) {
      LogUtils.w("KivNetDelegate.renewToken error = ", error);
    }
  }
}

const renewsToken = (url: string) => /\/refresh-token(\/app)?$/.test(url);

/** The supplies mall expects the token in another header. Only the address's host decides, not its path or query. */
function tokenHeader(url: string): string {
  const host = /^https?:\/\/([^/?#]*)/.exec(url)?.[1];
  return host && host === environment.mallHostname ? "mox-weapp-token" : TOKEN_HEADER;
}

export const kivNetDelegate = new KivNetDelegate();
