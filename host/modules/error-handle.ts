import type { GlobalErrorHandle } from "../toolkit/face";

/** The client sets its error handlers here. */
export const globalErrorHandle: GlobalErrorHandle = {};

/** Call it before the client's first module loads, so that no error is missed. */
export function watchErrors(): void {
  window.addEventListener("error", ({ error, message }) => {
    globalErrorHandle.uncaughtException?.(error ?? new Error(message));
  });
  window.addEventListener("unhandledrejection", ({ reason }) => globalErrorHandle.unhandlePromiseRejection?.(reason));
}
