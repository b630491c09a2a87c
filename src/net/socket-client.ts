import { type HostSocket, host } from "@host";
import type { EventBus } from "@/common-base-module/event-bus";
import { LogUtils } from "@/common-base-module/log";

export interface SocketClientListener {
  onOpen?(): void;
  /** after a loss as after a refused connection; never after `disconnect()` */
  onClose?(): void;
}

/**
 * One connection of an event socket. What arrives is emitted on the owner's `events`, so listeners outlive the
 * connection; whether to connect again is the owner's business.
 */
export class SocketClient {
  private readonly socket: HostSocket;

  constructor(
    url: string,
    private readonly events: EventBus,
    listener: SocketClientListener = {},
  ) {
    this.socket = host.socket(url, {
      onOpen: () => listener.onOpen?.(),
      onMessage: (text) => this.receive(text),
      onClose: () => listener.onClose?.(),
    });
  }

  /** Whether the message was sent. */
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
      // neither a broken message nor a failing listener may end the connection
      LogUtils.e("SocketClient.receive error = ", error);
    }
  }
}
