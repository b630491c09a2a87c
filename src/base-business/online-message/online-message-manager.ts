import { merge, Subject, type Subscription, take } from "rxjs";
import { delayed } from "@/common-base-module/async";
import { EventBus } from "@/common-base-module/event-bus";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { LogUtils } from "@/common-base-module/log";
import { kivNetDelegate } from "@/net/kiv-net-delegate";
import { SocketClient } from "@/net/socket-client";
import { AppState } from "../app-state";
import { DeviceLoginFailure, DeviceLoginSuccess, eventCenter } from "../event-center";
import { LoginEventType, session } from "../session";
import { WSChargeMessage, WSOutpatientLockMessage, WSOutpatientMessage, WSSystemMessage } from "./records";

const FIRST_WAIT = 1000;
const LONGEST_WAIT = 30_000;

/**
 * The only connection to the service's push channel. It is open while somebody is signed in to a clinic. Listeners stay
 * registered when it is lost, and over clinic switches and sign-outs.
 */
export class OnlineMessageManager {
  private readonly eventEmitter = new EventBus();
  private webSocket: SocketClient | undefined;
  private reconnect: Subscription | undefined;
  /** since a connection has last lasted */
  private losses = 0;
  private isLost = false;
  private openedAt = Infinity;
  private leftAt = Infinity;
  /** Emits when something can't be sent. */
  private readonly unsent = new Subject<void>();

  /** Emits when a connection has opened. Messages pushed while there was none are lost. */
  readonly connectedObserver = new Subject<void>();
  /** Like `connectedObserver`, but only after a loss or a start without a network. */
  readonly reconnectedObserver = new Subject<void>();
  readonly outpatientMsgObserver = this.messages("outpatientMessage", WSOutpatientMessage);
  readonly chargeMsgObserver = this.messages("chargeMessage", WSChargeMessage);
  readonly patientOrderSheetLockMsgObserver = this.messages("patientOrderSheetLock", WSOutpatientLockMessage);
  readonly systemMessageNotifyObserver = this.messages("systemMessageNotify", WSSystemMessage);

  constructor() {
    eventCenter.subscribe((event) => {
      if (event instanceof DeviceLoginSuccess) this.init();
      else if (event instanceof DeviceLoginFailure)
        this.tryLater(() => void kivNetDelegate.signInDevice().catchIgnore());
    });
    session.loginObserver.subscribe((event) => {
      if (event.type === LoginEventType.loginOut) this.disconnect();
    });
    AppState.foregroundState.subscribe((isForeground) => {
      if (!isForeground) this.leftAt = Date.now();
      else if (Date.now() - this.leftAt > LONGEST_WAIT) this.renew();
    });
    if (kivNetDelegate.deviceLoginSuccess) this.init();
  }

  /** Connects for the current sign-in and clinic, and closes any earlier connection. */
  init(): void {
    const { losses, isLost } = this;
    this.disconnect();
    Object.assign(this, { losses, isLost });
    this.connect();
  }

  /** Replaces a connection that may have died unnoticed, as it does while a phone sleeps. */
  renew(): void {
    if (!this.webSocket) return;
    this.isLost = true;
    this.init();
  }

  /** Answers whether the message was sent. While disconnected it isn't, and it isn't sent later either. */
  emit(eventName: string, msg: unknown): boolean {
    LogUtils.d(`OnlineMessageManager.sendMsg event =${eventName}, msg = ${JSON.stringify(msg)}`);
    const isSent = this.webSocket?.emit(eventName, msg) ?? false;
    if (!isSent) this.unsent.next();
    return isSent;
  }

  on(event: string, listener: (message: any) => void): void {
    this.eventEmitter.on(event, listener);
  }

  off(event: string, listener: (message: any) => void): void {
    this.eventEmitter.off(event, listener);
  }

  disconnect(): void {
    this.webSocket?.disconnect();
    this.webSocket = undefined;
    this.reconnect?.unsubscribe();
    this.losses = 0;
    this.isLost = false;
  }

  private connect(): void {
    try {
      this.webSocket = new SocketClient(kivNetDelegate.pushUrl(), this.eventEmitter, {
        onOpen: () => {
          const wasLost = this.isLost;
          this.isLost = false;
          this.openedAt = Date.now();
          this.connectedObserver.next();
          if (wasLost) this.reconnectedObserver.next();
        },
        onClose: () => this.connectLater(),
      });
    } catch (error) {
      LogUtils.e("OnlineMessageManager.connect error = ", error);
    }
  }

  private connectLater(): void {
    this.webSocket = undefined;
    // the service hangs up at once on whoever isn't signed in any more
    if (Date.now() - this.openedAt > LONGEST_WAIT) this.losses = 0;
    this.openedAt = Infinity;
    this.tryLater(() => this.connect());
  }

  /**
   * Waits longer after each loss, unless the user comes back or wants to send something. A random part keeps devices
   * from all reconnecting at once after an outage.
   */
  private tryLater(step: () => void): void {
    this.isLost = true;
    const wait = Math.min(FIRST_WAIT * 2 ** this.losses++, LONGEST_WAIT) * (0.5 + Math.random() / 2);
    this.reconnect?.unsubscribe();
    this.reconnect = merge(delayed(wait), AppState.returnObserver, this.unsent).pipe(take(1)).subscribe(step);
  }

  private messages<T extends object>(event: string, clazz: new () => T): Subject<T> {
    const subject = new Subject<T>();
    this.on(event, (data: object | null | undefined) => subject.next(JsonMapper.deserialize(clazz, data ?? {})));
    return subject;
  }
}

export const onlineMessageManager = new OnlineMessageManager();
