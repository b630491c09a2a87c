/*
 * Passes errors to the host's crash reports, both those that nobody caught and those that other
 * code posts. Loading the module creates the shared instance, whose constructor takes over the two
 * global handlers; each of them builds a detail text, posts it and then logs it. `init` is a
 * separate step that other code must call. Failures of the host calls are ignored, so that
 * reporting an error doesn't raise another unhandled rejection.
 */
import { globalErrorHandle, host } from "@host";
import { Version } from "@/base-ui/utils/version";
import { LogUtils } from "@/common-base-module/log";
import { userSteps } from "@/common-base-module/user-steps";
import { KIVApiError, KIVNetworkError, KIVNetworkTimeoutError } from "@/net/api-errors";
import { AppInfo } from "../app-info";
import { errorToBuglyReportStr } from "../error-text";

/**
 * The request is added only for the three network error classes; for anything else that part stays
 * empty.
 */
function detailOf(error: any): string {
  const request =
    error instanceof KIVApiError || error instanceof KIVNetworkError || error instanceof KIVNetworkTimeoutError
      ? `method：${error.method}, url: ${error.url}`
      : "";
  return `${error?.message ?? ""}${errorToBuglyReportStr(error)}${request}`;
}

/** Sends errors to the host's crash reports. Uncaught errors are reported as soon as this module is loaded. */
class Bugly {
  constructor() {
    if (!globalErrorHandle) return;
    LogUtils.d("Bugly register uncaughtException");
    globalErrorHandle.uncaughtException = (error) => this.reportUncaught("uncaughtException", error);
    globalErrorHandle.unhandlePromiseRejection = (reason) => {
      this.reportUncaught("unhandlePromiseRejection", reason);
      userSteps.tell?.(reason);
    };
  }

  private reportUncaught(tag: string, error: any): void {
    const detail = detailOf(error);
    this.postCatchedException(tag, detail, error?.stack ?? "");
    LogUtils.e(`${tag}: ${detail}`);
  }

  init(): void {
    // The comparison is strict: a host of exactly 2.2.0.0200 doesn't get the call.
    if (new Version(AppInfo.appVersion ?? "").compareTo(new Version("2.2.0.0200")) > 0)
      host.call("CrashReport", "init", {}).catchIgnore();
  }

  postCatchedException(tag: string, detail: string, stack: string, extra?: Record<string, unknown>): void {
    host.call("CrashReport", "postCatchedException", { tag, detail, stack, extra }).catchIgnore();
  }
}

export const bugly = new Bugly();
