import { type HostSocket, host } from "@host";
import { session } from "@/base-business/session";
import type { EventBus } from "@/common-base-module/event-bus";
import { LogUtils } from "@/common-base-module/log";

export interface SocketClientListener {
  onOpen?(): void;
  /** called when the connection is lost or refused, but not after `disconnect()` */
  onClose?(): void;
}

/**
 * One connection of an event socket. Messages are emitted on the owner's `events`, so that listeners outlive the
 * connection. The owner decides whether to connect again.
 */
export class SocketClient {
  private readonly socket: HostSocket;

  constructor(
    url: string,
    private readonly events: EventBus,
    listener: SocketClientListener = {},
  ) {
    this.socket = host.socket(url, {
      onOpen: () => {
        // not in the address, which lies in the logs of every gateway
        this.emit("signIn", { token: session.appToken });
        listener.onOpen?.();
      },
      onMessage: (text) => this.receive(text),
      onClose: () => listener.onClose?.(),
    });
  }

  /** Answers whether the message was sent. */
  emit(event: string, data: unknown): boolean {
    return this.socket.send(JSON.stringify({ event, data }));
  }

  disconnect(): void {
    this.socket.close();
  }

  private receive(text: string): void {
    try {
      const { event, data } = JSON.parse(text);
      this.events.emit(event, data);
    } catch (error) {
      // a broken message or a failing listener must not end the connection
      LogUtils.e("SocketClient.receive error = ", error);
    }
  }
}
