/*
 * Passes requests about cookies and the user agent to the host's WebViewModule through one helper.
 * The host's promise is returned as it is, so a failure is left to the caller.
 */
import { host } from "@host";
import { DisposableTracker } from "@/common-base-module/disposable";

const call = (method: string, args: object = {}) => host.call<string>("WebViewModule", method, args);

/** Cookies and user agent of embedded web pages. */
export class WebViewUtils extends DisposableTracker {
  clearCookies(): Promise<unknown> {
    return call("clearCookies");
  }

  getDefaultUserAgent(): Promise<string> {
    return call("getDefaultUserAgent");
  }

  setCookie(url: string, cookie: string): Promise<unknown> {
    return call("setCookie", { url, cookie });
  }

  getCookie(url: string): Promise<string> {
    return call("getCookie", { url });
  }
}
