/*
 * Offers host services as typed static methods that hand back the host's promise, so a failure
 * reaches the caller. Most go through `call`, which fixes the host module's name; sharing
 * addresses a module of its own.
 */
import { host } from "@host";
import type { LogLevel } from "@/common-base-module/log";

/**
 * `T` is inferred from the return type of the method that calls this, such as string for
 * `md5WithFile`. Nothing here checks the host's answer against it.
 */
const call = <T = void>(method: string, args?: object) => host.call<T>("MixInvokeMethod", method, args);

/** General services of the host. */
export class KivPlatformMix {
  static exitApp(): Promise<void> {
    return call("exitApp");
  }

  /** an empty name clears the region's host */
  static setRegionHost(hostName: string): Promise<void> {
    return call("setRegionHost", { hostName });
  }

  static launch(url: string): Promise<void> {
    return call("launch", { url });
  }

  static getAssetAsString(path: string): Promise<string> {
    return call("getAssetAsString", { path });
  }

  static install(apkFile: string): Promise<void> {
    return call("install", { path: apkFile });
  }

  static reload(): Promise<void> {
    return call("reload");
  }

  static setBundleDebug(enable: boolean): Promise<void> {
    return call("setBundleDebug", { enable });
  }

  static setLogDebugLevel(level: LogLevel): Promise<void> {
    return call("setLogDebugLevel", { level });
  }

  static bundleFirstFrameReady(): Promise<void> {
    return call("bundleFirstFrameReady");
  }

  /** passes a stored file to another application */
  static share(path: string, kind: "file"): Promise<void> {
    // Bypasses `call`, since this method belongs to the host module "Share".
    return host.call("Share", "share", { path, kind });
  }
}

export class MD5 {
  static md5WithFile(file: string): Promise<string> {
    return call("md5", { path: file });
  }
}
