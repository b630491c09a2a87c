import { type HostSubscription, host } from "@host";
import { BehaviorSubject, firstValueFrom, Subject, timeout } from "rxjs";
import { fromPromise } from "@/common-base-module/async";
import { DisposableTracker } from "@/common-base-module/disposable";
import { LogUtils } from "@/common-base-module/log";
import { eventCenter, HomePageFirstShowEvent } from "../event-center";
import { session } from "../session";
import { deviceRegister, deviceUnRegister, type PushChannel } from "./notification-registration";

/** How many milliseconds a sign-out waits for the device to be unregistered. */
const WITHDRAWAL_PATIENCE = 2000;

/** Registers the device for the signed-in employee's notifications, and reports which ones he taps. */
export class PushManager extends DisposableTracker {
  hostEventEmitterHandler: HostSubscription | undefined;
  /** the payload of a notification tapped while the app runs */
  readonly resumeNotification = new Subject<unknown>();
  readonly resumeWebview = new Subject<unknown>();
  /** the payload of the notification that launched the app; late subscribers get it too */
  readonly launchNotification = new BehaviorSubject<unknown>(undefined);
  private _lastRegisterAppToken: string | undefined;

  /** Call it only after the employee has accepted the privacy policy. */
  init(): void {
    LogUtils.d("PushManager.init");
    session.willLogoutListeners.add({
      onWillLogout: async (forInvalidateToken) => {
        // the service refuses every request with an invalid token
        if (forInvalidateToken) return;
        await firstValueFrom(fromPromise(this.unRegisterDevice()).pipe(timeout(WITHDRAWAL_PATIENCE)));
      },
    });
    this.hostEventEmitterHandler = host.on("Push", (event) => {
      // don't log the arguments: they may contain the device's token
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

  /** Always resolves, because a failure must not keep the user signed in. */
  async unRegisterDevice(): Promise<true> {
    try {
      const token = await this.getDeviceToken();
      if (token) await deviceUnRegister(token);
    } catch (error) {
      LogUtils.e("unRegisterDevice ", error);
    }
    return true;
  }

  /** Registers once for each sign-in token. */
  async _registerDevice(): Promise<void> {
    LogUtils.d("_registerDevice");
    const token = await this.getDeviceToken();
    const channel = await this.getPushChannelId();
    if (!session.isLogin() || !token || session.appToken === this._lastRegisterAppToken) return;
    // set before the request, so that a second call doesn't send another one
    this._lastRegisterAppToken = session.appToken;
    await deviceRegister(token, channel);
  }

  private registerInBackground(): void {
    this._registerDevice().catch((error) => LogUtils.e("PushManager._registerDevice error = ", error));
  }

  private _handleMethodInvoke(methodName: string, args: unknown): void {
    switch (methodName) {
      case "onReceiveDeviceToken":
        // the push service may be ready only after the home page has opened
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
