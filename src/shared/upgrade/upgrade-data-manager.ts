import { Subject } from "rxjs";
import { AppInfo } from "@/base-business/app-info";
import { downloadChecked } from "@/base-business/checked-download";
import { KivPlatformMix } from "@/base-business/native/kiv-platform-mix";
import { MAIN_PLUGIN, pluginManager } from "@/base-business/plugin/plugin-manager";
import { DeviceUtils } from "@/base-ui/utils/device-utils";
import { Version } from "@/base-ui/utils/version";
import { FileUtils } from "@/common-base-module/file-utils";
import { LogUtils } from "@/common-base-module/log";
import { KIVApiNetwork } from "@/net/kiv-api-network";
import { UpgradeInfo } from "./upgrade-info";

export { UpgradeInfo };

/** Finds newer versions of the application and of the script bundle. */
export class UpgradeDataManager {
  /** what each check has found, nothing included */
  readonly upgradeObserver = new Subject<UpgradeInfo | undefined>();
  /** of the package, 0 to 100 */
  readonly downloadProgress = new Subject<number>();
  private _downloading = false;

  /** Nothing when the running version is the newest. */
  async getUpgradeInfo(): Promise<UpgradeInfo | undefined> {
    const offer = await KIVApiNetwork.get<UpgradeInfo | undefined>("update", { clazz: UpgradeInfo });
    const upgrade = offer && this.isNewer(offer) ? offer : undefined;
    this.upgradeObserver.next(upgrade);
    return upgrade;
  }

  private isNewer({ version }: UpgradeInfo): boolean {
    // it becomes part of a file's path
    if (Version.isValid(version) && this.versionCompare(AppInfo.appVersion, version) < 0) return true;
    LogUtils.d(`upgrade error currentVersion = ${AppInfo.appVersion},  upgradeversion ${version}`);
    return false;
  }

  /** An upgrade that can wait is shown only to who asked for the check. */
  async checkAppUpgrade(manualCheck = false): Promise<UpgradeInfo | undefined> {
    const upgrade = await this.getUpgradeInfo();
    if (upgrade && (manualCheck || upgrade.forceUpdate === UpgradeInfo.FORCED_UPDATE)) {
      const { UpgradeDialog } = await import("./upgrade-dialog");
      void UpgradeDialog.show(upgrade);
    }
    return upgrade;
  }

  /** A newer bundle serves from the next start on. */
  async checkScriptBundleUpgrade(): Promise<void> {
    pluginManager
      .preparePlugin(MAIN_PLUGIN)
      .catch((error) => LogUtils.e("UpgradeDataManager.checkScriptBundleUpgrade error = ", error));
  }

  /** Negative, zero or positive. Of two versions that begin alike the shorter one is lower. */
  versionCompare(version1: string, version2: string): number {
    const [first, second] = [version1, version2].map((version) => version.split(".").map(Number)) as [
      number[],
      number[],
    ];
    for (let part = 0; part < Math.min(first.length, second.length); part++) {
      if (first[part] !== second[part]) return first[part]! - second[part]!;
    }
    return first.length - second.length;
  }

  /** Hands the upgrade to the system, which asks the user to install it. Answers whether it could. */
  async doUpgrade(upgrade: UpgradeInfo): Promise<boolean> {
    if (this._downloading) return false;
    this._downloading = true;
    try {
      if (DeviceUtils.isIOS()) {
        await KivPlatformMix.launch(upgrade.iosUrl ?? "");
        return true;
      }
      if (!DeviceUtils.isAndroid()) return false;
      const file = `apks/upgrade-${upgrade.version}.apk`;
      const path = await this._downloadFileAndCheckMd5(upgrade.androidUrl, upgrade.androidMd5, file);
      if (path) await KivPlatformMix.install(path);
      return !!path;
    } finally {
      this._downloading = false;
    }
  }

  /** Nothing when the download fails or isn't what was announced. */
  private async _downloadFileAndCheckMd5(
    url: string | undefined,
    md5: string | undefined,
    file: string,
  ): Promise<string | undefined> {
    const path = await FileUtils.getTmpDir(file);
    try {
      await downloadChecked({ url, md5 }, path, (received, total) => {
        if (total > 0) this.downloadProgress.next(Math.floor((received / total) * 100));
      });
      return path;
    } catch (error) {
      LogUtils.e("UpgradeDataManager._downloadFileAndCheckMd5 error = ", error);
      return undefined;
    }
  }
}

export const upgradeDataManager = new UpgradeDataManager();
