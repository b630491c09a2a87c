import { catchError, EMPTY, type ObservableInput, type OperatorFunction, switchMap, timer } from "rxjs";
import { LogUtils } from "@/common-base-module/log";

/**
 * Runs `work` for the latest request only: it waits `patience` milliseconds for a newer one, and drops the answer to a
 * request that was overtaken. A failed request gives no answer and doesn't stop later ones.
 */
export function latestOnly<Request, Answer>(
  work: (request: Request) => ObservableInput<Answer>,
  patience = 0,
): OperatorFunction<Request, Answer> {
  return switchMap((request) =>
    timer(patience).pipe(
      switchMap(() => work(request)),
      catchError((error) => {
        LogUtils.e("latestOnly: ", error);
        return EMPTY;
      }),
    ),
  );
}
