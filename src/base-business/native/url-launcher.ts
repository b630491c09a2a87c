/*
 * Opens URLs through the host, and judges by the application's version whether a feature can be
 * offered. A phone call is an ordinary launch of a `tel:` URL.
 */
import { host } from "@host";
import { Version } from "@/base-ui/utils/version";
import { AppInfo } from "../app-info";

/**
 * The bound is inclusive: for "2.1.0", version 2.1.0 passes and 2.0.9 doesn't.
 */
const hostIsAtLeast = (version: string) => new Version(AppInfo.appVersion ?? "").compareTo(new Version(version)) >= 0;

export class UrlLauncher {
  supportTel(): boolean {
    return hostIsAtLeast("2.1.0");
  }

  supportPieChart(): boolean {
    return hostIsAtLeast("2.2.0");
  }

  /**
   * Doesn't ask `supportTel` first; that is up to the caller.
   */
  tel(phoneNumber: string): Promise<unknown> {
    return this.launch(`tel:${phoneNumber}`);
  }

  canLaunch(url: string): Promise<boolean> {
    return host.call("UrlLauncher", "canLaunch", { url });
  }

  launch(url: string, useSafariVC?: boolean, universalLinksOnly?: boolean): Promise<unknown> {
    return host.call("UrlLauncher", "launch", { url, useSafariVC, universalLinksOnly });
  }

  closeWebView(): Promise<void> {
    return host.call("UrlLauncher", "closeWebView", {});
  }
}

export const urlLauncher = new UrlLauncher();
