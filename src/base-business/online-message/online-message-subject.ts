/*
 * Feeds messages from the manager's event bus into an rxjs subject, from construction until
 * `dispose`.
 */
import { Subject } from "rxjs";
import { onlineMessageManager } from "./online-message-manager";

/** The messages with one event name, from whichever connection. */
export class OnlineMessageSubject<T = any> extends Subject<T> {
  /**
   * Kept in a field so that `off` gets the same function as `on`.
   */
  private readonly listener = (message: T) => this.next(message);

  constructor(readonly eventName: string) {
    super();
    onlineMessageManager.on(eventName, this.listener);
  }

  dispose(): void {
    onlineMessageManager.off(this.eventName, this.listener);
  }
}
