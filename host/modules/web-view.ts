/*
 * Tells the browser's user agent, and throws for cookies instead of feigning success.
 */
import type { HostModule } from "./module";

const refuse = () => {
  throw new Error("浏览器不提供网页的 Cookie");
};

export const webView: HostModule = {
  getDefaultUserAgent: () => navigator.userAgent,
  clearCookies: refuse,
  setCookie: refuse,
  getCookie: refuse,
};
