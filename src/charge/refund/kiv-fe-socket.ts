/*
 * Keeps one push connection, reopens it when it drops, and hands each message to the listeners of
 * its group. A registration wraps its listener in a delegate on a private event bus, and that bus
 * is passed to every new SocketClient, so registrations outlive a lost connection. The list of
 * registrations is the record of the joined groups: a group is subscribed with its first entry,
 * unsubscribed with its last, and joined again from the list when the connection opens.
 */
import type { Subscription } from "rxjs";
import { delayed } from "@/common-base-module/async";
import { EventBus } from "@/common-base-module/event-bus";
import { LogUtils } from "@/common-base-module/log";
import { kivNetDelegate } from "@/net/kiv-net-delegate";
import { SocketClient } from "@/net/socket-client";
import { userCenter } from "@/user-center/user-center";

type Listener = (message: any) => void;

interface Registration {
  event: string;
  groupId: string;
  listener: Listener;
  /** hears the event, and passes on what is for the group */
  delegate: Listener;
}

/**
 * Counted since the last successful opening: the first five closes each start an attempt, the
 * sixth finds 5 >= 5 and gives up.
 */
const maxReconnectAttempts = 5;
const reconnectDelay = 3000;

/**
 * A connection to the push channel for events that concern one group only: whoever listens joins the group, and leaves it
 * with its last listener.
 */
export class KivFeSocket {
  private readonly events = new EventBus();
  private socket: SocketClient | undefined;
  private isOpen = false;
  /**
   * One entry per call of on: the same listener added twice hears a message twice, and one off
   * removes both.
   */
  private registrations: Registration[] = [];
  private reconnectAttempts = 0;
  private reconnect: Subscription | undefined;

  constructor() {
    this.connect();
  }

  private connect(): void {
    this.socket = new SocketClient(kivNetDelegate.pushUrl(), this.events, {
      onOpen: () => {
        this.isOpen = true;
        this.reconnectAttempts = 0;
        // Has to come after isOpen is set, because emit drops everything while it is false.
        this.resubscribeGroups();
      },
      onClose: () => {
        this.isOpen = false;
        this.socket = undefined;
        this.handleReconnect();
      },
    });
  }

  private handleReconnect(): void {
    if (this.reconnectAttempts >= maxReconnectAttempts) {
      LogUtils.e("KivFeSocket: Max reconnection attempts reached");
      return;
    }
    if (!userCenter.isLogin()) {
      LogUtils.d("KivFeSocket: User not logged in, skip reconnect");
      return;
    }
    this.reconnectAttempts++;
    LogUtils.d(`KivFeSocket: Reconnecting attempt ${this.reconnectAttempts}`);
    // The login is checked again after the wait, since the user may log out meanwhile. close
    // cancels the wait.
    this.reconnect = delayed(reconnectDelay).subscribe(() => {
      if (userCenter.isLogin()) this.connect();
    });
  }

  private resubscribeGroups(): void {
    // Groups "a", "a" and "" give ["a"]: several listeners share one subscription, and those
    // without a group need none.
    const eventGroupIds = [...new Set(this.registrations.map(({ groupId }) => groupId).filter(Boolean))];
    if (eventGroupIds.length === 0) return;
    LogUtils.d("KivFeSocket: Resubscribing groups:", eventGroupIds);
    this.emit("subscribe", { eventGroupIds });
  }

  /**
   * Data is dropped, not queued, while the connection is closed. Errors in sending are logged and
   * don't reach the caller.
   */
  emit(event: string, data: unknown): void {
    if (!this.isOpen) {
      LogUtils.w("KivFeSocket: Socket not connected");
      return;
    }
    LogUtils.d(`KivFeSocket emitting: ${event}`, data);
    try {
      this.socket?.emit(event, data);
    } catch (error) {
      LogUtils.e("Error sending message:", error);
    }
  }

  private isHeld(groupId: string): boolean {
    return this.registrations.some((one) => one.groupId === groupId);
  }

  /** Without a group, the listener gets messages that have none. */
  on(event: string, listener: Listener, groupId = ""): void {
    LogUtils.d(`KivFeSocket.on: ${event}, groupId: ${groupId}`);
    // Has to be found out before the push below, after which the group counts as held.
    const isNewGroup = groupId !== "" && !this.isHeld(groupId);
    const delegate = (payload: unknown) => {
      const message = typeof payload === "string" ? JSON.parse(payload) : payload;
      if ((message?.eventGroupId || "") === groupId) listener(message);
    };
    this.registrations.push({ event, groupId, listener, delegate });
    this.events.on(event, delegate);
    // before the connection is open, nothing is sent: opening it joins all groups
    if (isNewGroup && this.isOpen) this.emit("subscribe", { eventGroupId: groupId });
  }

  /** Without `listener`, removes all listeners of the group, or without a group those of the event. */
  off(event: string, listener?: Listener, groupId = ""): void {
    LogUtils.d(`KivFeSocket.off: ${event}, groupId: ${groupId}`);
    const wasHeld = groupId !== "" && this.isHeld(groupId);
    const isMeant = (one: Registration) =>
      one.groupId === groupId &&
      (listener ? one.event === event && one.listener === listener : groupId !== "" || one.event === event);
    // The bus knows only the delegates, so they are taken off while the list still has them.
    for (const one of this.registrations.filter(isMeant)) this.events.off(one.event, one.delegate);
    this.registrations = this.registrations.filter((one) => !isMeant(one));
    if (wasHeld && !this.isHeld(groupId) && this.isOpen) this.emit("unsubscribe", { eventGroupId: groupId });
  }

  close(): void {
    this.reconnect?.unsubscribe();
    this.socket?.disconnect();
    this.socket = undefined;
    this.isOpen = false;
    for (const { event, delegate } of this.registrations) this.events.off(event, delegate);
    this.registrations = [];
    this.reconnectAttempts = 0;
  }
}
