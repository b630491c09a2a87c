import { catchError, defer, EMPTY, type Observable, type OperatorFunction, of, switchMap } from "rxjs";
import { errorToStr } from "@/base-business/error-text";
import { Toast } from "../toast/toast";

export type ScanSearch<T> = (request: { keyword: string }) => PromiseLike<T>;

/**
 * Looks up scanned codes. Only the latest one counts, and an empty one finds nothing. A failure is told to the user,
 * who can then scan again.
 */
export function searchScans<T>(search: ScanSearch<T>): OperatorFunction<string, T | undefined> {
  return switchMap((keyword): Observable<T | undefined> => {
    if (!keyword) return of(undefined);
    return defer(() => search({ keyword })).pipe(
      catchError((error) => {
        void Toast.show(errorToStr(error), { warning: true });
        return EMPTY;
      }),
    );
  });
}
