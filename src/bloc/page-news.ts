import { merge, type Observable, throttleTime } from "rxjs";
import { AppState } from "@/base-business/app-state";
import { onlineMessageManager } from "@/base-business/online-message/online-message-manager";

/**
 * Emits when a page should read again what it shows: on `changes`, after a lost connection and, since the service
 * doesn't push everything, when the user comes back to the page. One change is often told several times, so close ones
 * are joined.
 */
export const newsOf = (...changes: Observable<unknown>[]): Observable<unknown> =>
  merge(...changes, onlineMessageManager.reconnectedObserver, AppState.returnObserver).pipe(
    throttleTime(300, undefined, { leading: true, trailing: true }),
  );
