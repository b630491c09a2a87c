import { type HostSubscription, host } from "@host";
import { BehaviorSubject, firstValueFrom, Subject, timeout } from "rxjs";
import { fromPromise } from "@/common-base-module/async";
import { DisposableTracker } from "@/common-base-module/disposable";
import { LogUtils } from "@/common-base-module/log";
import { eventCenter, HomePageFirstShowEvent } from "../event-center";
import { session } from "../session";
import { deviceRegister, deviceUnRegister, type PushChannel } from "./notification-registration";

/** How long a sign-out waits for the device's withdrawal. */
const WITHDRAWAL_PATIENCE = 2000;

/** Lets the service reach the signed-in employee on this device, and hands on what the user does with notifications. */
export class PushManager extends DisposableTracker {
  hostEventEmitterHandler: HostSubscription | undefined;
  /** the payload of a notification tapped while the app runs */
  readonly resumeNotification = new Subject<unknown>();
  readonly resumeWebview = new Subject<unknown>();
  /** the notification that launched the app, also for those who subscribe later */
  readonly launchNotification = new BehaviorSubject<unknown>(undefined);
  private _lastRegisterAppToken: string | undefined;

  /** Only after the employee has accepted the privacy policy. */
  init(): void {
    LogUtils.d("PushManager.init");
    session.willLogoutListeners.add({
      onWillLogout: async (forInvalidateToken) => {
        // the service refuses whatever an invalid token asks for
        if (forInvalidateToken) return;
        await firstValueFrom(fromPromise(this.unRegisterDevice()).pipe(timeout(WITHDRAWAL_PATIENCE)));
      },
    });
    this.hostEventEmitterHandler = host.on("Push", (event) => {
      // the arguments may be the device's token
      LogUtils.d(`PushManager.XGPush push evt = ${event.methodName}`);
      this._handleMethodInvoke(event.methodName, event.args);
    });
    this.start(true).catch((error) => LogUtils.e("PushManager.start error = ", error));
    session.clinicChangeObserver
      .subscribe((clinic) => {
        if (clinic) this.registerInBackground();
      })
      .addToDisposableBag(this);
    eventCenter
      .subscribe((event) => {
        if (event instanceof HomePageFirstShowEvent) this.registerInBackground();
      })
      .addToDisposableBag(this);
  }

  start(flag: boolean): Promise<void> {
    return host.call("Push", "start", { enable: flag });
  }

  /** "" when the device has none. */
  getDeviceToken(): Promise<string> {
    return host.call("Push", "deviceToken");
  }

  getPushChannelId(): Promise<PushChannel | undefined> {
    return host.call("Push", "channelId");
  }

  /** Always resolves: nobody stays signed in because of it. */
  async unRegisterDevice(): Promise<true> {
    try {
      const token = await this.getDeviceToken();
      if (token) await deviceUnRegister(token);
    } catch (error) {
      LogUtils.e("unRegisterDevice ", error);
    }
    return true;
  }

  /** Once for each sign-in token. */
  async _registerDevice(): Promise<void> {
    LogUtils.d("_registerDevice");
    const token = await this.getDeviceToken();
    const channel = await this.getPushChannelId();
    if (!session.isLogin() || !token || session.appToken === this._lastRegisterAppToken) return;
    // before the request: a second trigger must not send another
    this._lastRegisterAppToken = session.appToken;
    await deviceRegister(token, channel);
  }

  private registerInBackground(): void {
    this._registerDevice().catch((error) => LogUtils.e("PushManager._registerDevice error = ", error));
  }

  private _handleMethodInvoke(methodName: string, args: unknown): void {
    switch (methodName) {
      case "onReceiveDeviceToken":
        // the push service may need longer than the home page
        this.registerInBackground();
        break;
      case "onResumeNotification":
        this.resumeNotification.next(JSON.parse(args as string));
        break;
      case "onLaunchNotification":
        this.launchNotification.next(JSON.parse(args as string));
        break;
      case "onResumeWebview":
        this.resumeWebview.next(typeof args === "string" ? JSON.parse(args) : args);
        break;
    }
  }
}

export const pushManager = new PushManager();
