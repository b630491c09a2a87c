import { host } from "@host";

export class DeviceUtils {
  static isIOS(): boolean {
    return host.platform === "ios";
  }

  static isOhos(): boolean {
    return host.platform === "ohos";
  }

  /** Whatever names itself otherwise behaves like Android. */
  static isAndroid(): boolean {
    return !DeviceUtils.isIOS() && !DeviceUtils.isOhos();
  }
}
