import {
  catchError,
  defer,
  EMPTY,
  filter,
  merge,
  type Observable,
  startWith,
  switchMap,
  take,
  throttleTime,
} from "rxjs";
import { AppState } from "@/base-business/app-state";
import { clinicMark } from "@/base-business/clinic-cache";
import { onlineMessageManager } from "@/base-business/online-message/online-message-manager";

/**
 * Emits when a page should read again what it shows: on `changes`, after a lost connection and, since the service
 * doesn't push everything, when the user comes back to the page. One change is often told several times, so close ones
 * are joined. A page that a change of clinic is closing hears nothing more: it would take the next clinic's messages
 * for its own, and mark them as read.
 */
export const newsOf = (...changes: Observable<unknown>[]): Observable<unknown> =>
  merge(...changes, onlineMessageManager.reconnectedObserver, AppState.returnObserver).pipe(
    throttleTime(300, undefined, { leading: true, trailing: true }),
    filter(clinicMark()),
  );

/** What `read` answers, now and with all news. What a bad connection keeps away comes with the next ones. */
export const readWithNews = <T>(read: () => Promise<T>, ...changes: Observable<unknown>[]): Observable<T> =>
  newsOf(...changes).pipe(
    startWith(undefined),
    switchMap(() => defer(read).pipe(catchError(() => EMPTY))),
  );

/** What `read` answers, once. While a bad connection keeps it away, it is read again with all news. */
export const readOnce = <T>(read: () => Promise<T | undefined>): Observable<T> =>
  readWithNews(read).pipe(
    filter((answer) => answer !== undefined),
    take(1),
  );
