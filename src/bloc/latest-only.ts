import { catchError, EMPTY, type ObservableInput, type OperatorFunction, switchMap, timer } from "rxjs";
import { LogUtils } from "@/common-base-module/log";

/**
 * Works each request off, unless another one follows within `patience` milliseconds. The answer to a request that was
 * overtaken is dropped. One that fails has no answer, and the next one is worked off all the same.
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
