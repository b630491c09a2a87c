import { Subject } from "rxjs";
import { AppState } from "@/base-business/app-state";
import { WxApi } from "@/base-business/native/wx-api";

/**
 * Tells whether signing in with WeChat is possible. Its application has to be installed, which can change while the
 * client is open.
 */
class WxLoginHelper {
  /** emits when `isWxLoginEnable()` changes */
  readonly wxLoginStatusObserver = new Subject<void>();
  private enabled = false;

  constructor() {
    AppState.foregroundState.subscribe((foreground) => {
      if (foreground) void this.check();
    });
  }

  isWxLoginEnable(): boolean {
    return this.enabled;
  }

  private async check(): Promise<void> {
    const installed = await WxApi.isWeChatInstalled().catch(() => false);
    if (installed === this.enabled) return;
    this.enabled = installed;
    this.wxLoginStatusObserver.next();
  }
}

export const wxLoginHelper = new WxLoginHelper();
