import { host } from "@host";
import { BehaviorSubject, Subject } from "rxjs";
import { DeviceUtils } from "@/base-ui/utils/device-utils";
import { focusedInput } from "@/base-ui/utils/focused-input";
import { LogUtils } from "@/common-base-module/log";

const TAG = "AppState";

class ForegroundState {
  /** whether the application is in the foreground */
  readonly foregroundState = new BehaviorSubject(true);
  /** Emits when the user comes back to what was open before: from another application, or from a page above it. */
  readonly returnObserver = new Subject<void>();
  private lastInput = focusedInput.current;

  constructor() {
    host.on("appEnterBackground", () => {
      LogUtils.d(TAG, "Enter appEnterBackground");
      this.lastInput = focusedInput.current;
      // Android would show the keyboard again for the hidden input
      if (DeviceUtils.isAndroid()) this.lastInput?.blur();
      this.foregroundState.next(false);
    });
    host.on("appEnterForeground", () => {
      LogUtils.d(TAG, "Enter appEnterForeground");
      if (DeviceUtils.isAndroid()) this.lastInput?.focus();
      this.foregroundState.next(true);
      this.returnObserver.next();
    });
  }
}

export const AppState = new ForegroundState();
