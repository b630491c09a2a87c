import { host } from "@host";

export class DeviceUtils {
  static isIOS(): boolean {
    return host.platform === "ios";
  }

  static isOhos(): boolean {
    return host.platform === "ohos";
  }

  /** Any platform that is neither iOS nor OpenHarmony is treated as Android. */
  static isAndroid(): boolean {
    return !DeviceUtils.isIOS() && !DeviceUtils.isOhos();
  }
}
