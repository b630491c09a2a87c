import type { GlobalErrorHandle } from "../toolkit/face";

/** The client puts its handlers here. */
export const globalErrorHandle: GlobalErrorHandle = {};

/** Before the client's first module loads, so that none of its errors is missed. */
export function watchErrors(): void {
  window.addEventListener("error", ({ error, message }) => {
    globalErrorHandle.uncaughtException?.(error ?? new Error(message));
  });
  window.addEventListener("unhandledrejection", ({ reason }) => globalErrorHandle.unhandlePromiseRejection?.(reason));
}
