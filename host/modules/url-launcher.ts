import type { HostModule } from "./module";
import { notices, unavailable } from "./notices";

const WEB = ["http:", "https:"];
const SCHEMES = [...WEB, "tel:", "mailto:", "sms:"];

const schemeOf = (url: string) => (URL.canParse(url) ? new URL(url).protocol : "");

/** Opens an address in the browser. Phone numbers and mail addresses are passed to the device. */
export function openAddress(url: string, schemes = SCHEMES): true {
  if (!schemes.includes(schemeOf(url))) return unavailable(`无法打开该地址：${url}`);
  // nobody can tell whether the device can make calls, so at least show the number
  if (!WEB.includes(schemeOf(url))) notices.add(`已交给系统处理：${url}`);
  const link = document.createElement("a");
  link.href = url;
  link.rel = "noopener noreferrer";
  if (WEB.includes(schemeOf(url))) link.target = "_blank";
  link.click();
  return true;
}

export const urlLauncher: HostModule = {
  canLaunch: ({ url }: { url: string }) => SCHEMES.includes(schemeOf(url)),
  launch: ({ url }: { url: string }) => openAddress(url),
  // nothing to close: addresses open in their own browser tabs
  closeWebView() {},
};
