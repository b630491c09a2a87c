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

/** The user center writes the date's text form here whenever it saves a token. */
export const kPreferencesGetTokenDate = "tokenDate";
const PREF_GRAY_FLAG = "grayFlag";
const TOKEN_HEADER = "x-app-token";
const TOKEN_RENEWAL = 24 * 60 * 60 * 1000;
const RENEWAL_RETRY = 60 * 60 * 1000;
/** How long other requests wait for a renewal that doesn't end. */
const RENEWAL_PATIENCE = 3000;

/** What a request needs to know of the signed-in user and the server environment. */
export class KivNetDelegate {
  private _prefixUrl: string | undefined;
  private _currentServerEnvType: ServerEnvType | undefined;
  private isProcessInvalidateToken = false;
  private nextRenewal = 0;
  private renewal: Promise<void> | undefined;

  /** The service's gateway answers, and nobody behind it. */
  readonly unavailableObserver = new Subject<void>();

  private readonly deviceLoginPath = "deviceLogin";
  deviceLoginSuccess = false;
  private deviceLoginCompleter: Completer<void> | undefined;

  constructor() {
    session.loginObserver.subscribe((event) => {
      if (event.type === LoginEventType.loginOut) this.clearDeviceLoginStatusForClinicSwitch();
    });
  }

  /** Needed again after the region host has changed. */
  init(): void {
    this._prefixUrl = undefined;
  }

  /** Sent with every request; also decides which plugin builds are offered. */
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

  /** The push channel's address for the present sign-in. It holds the token: never log it. */
  pushUrl(): string {
    return `${this.prefixHost().replace(/^http/, "ws")}/push?token=${encodeURIComponent(session.appToken ?? "")}`;
  }

  extraHeaders(url: string): Record<string, string> {
    const token = session.appToken ?? "";
    const signature = SignService.generateSignature(url, token);
    return {
      [tokenHeader(url)]: token,
      APP_UA: environment.appUA(),
      "kiv-client-info": AppInfo.pluginInfo?.repoTag ?? "inside",
      "Content-Type": "application/json",
      // the token alone signs a request in: a stale cookie must not outlive it
      Cookie: "",
      ...(this.grayFlag && { grayflag: this.grayFlag }),
      ...(signature && { "X-Kiv-Sign": signature.sign, "X-Kiv-Ts": signature.ts }),
    };
  }

  /** Settles when the request may go out; gives its headers. */
  async onWillRequest(url: string, method: string): Promise<Record<string, string>> {
    // the old token may end with it, and what is sent with that one would be refused
    const renewal = renewsToken(url) ? undefined : this.renewTokenWhenDue();
    if (renewal) await renewal;
    try {
      // a clinic switch drops the sign-in that this request waited for, so look again
      while (this.needsDeviceLogin()) await this.signInDevice();
    } catch (error) {
      throw new KIVDeviceLoginError(error, maskSecrets(url), method);
    }
    return this.extraHeaders(url);
  }

  /** Sees every reply, refused ones too, before the caller does. */
  onRsp({ request, rsp }: ApiReply): void {
    // the supplies mall, which gets the token by another name, has its own reasons to refuse
    if (rsp.status === 401) void this.signOutForInvalidToken(request.headers[TOKEN_HEADER]);
    else if (rsp.status > 501 && rsp.status < 505 && request.url.startsWith(this.prefixHost()))
      this.unavailableObserver.next();
  }

  /** Every request does so; without one nothing else would, once the network is back. */
  async signInDevice(): Promise<void> {
    if (this.needsDeviceLogin()) await (this.deviceLoginCompleter ?? this.startDeviceLogin()).promise;
  }

  /** The next request signs the device in again. */
  clearDeviceLoginStatusForClinicSwitch(): void {
    this.deviceLoginSuccess = false;
    this.deviceLoginCompleter?.resolve();
    this.deviceLoginCompleter = undefined;
  }

  /** A global token belongs to no clinic yet, so there is nothing to sign the device in to. */
  private needsDeviceLogin(): boolean {
    return session.isLogin() && !session.isGlobalToken && !this.deviceLoginSuccess;
  }

  private startDeviceLogin(): Completer<void> {
    const completer = new Completer<void>();
    this.deviceLoginCompleter = completer;
    this.deviceLogin().then(
      (reply) => {
        // dropped meanwhile by a clinic switch or a sign-out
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

  /** Requests under way while the clinic is switched still carry the old token: its end is expected. */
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

  /** Nothing, unless a renewal is under way; settles however that ends. */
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

/** The supplies mall signs in by a header of its own. Only the address's host counts, not its path or query. */
function tokenHeader(url: string): string {
  const host = /^https?:\/\/([^/?#]*)/.exec(url)?.[1];
  return host && host === environment.mallHostname ? "mox-weapp-token" : TOKEN_HEADER;
}

export const kivNetDelegate = new KivNetDelegate();
