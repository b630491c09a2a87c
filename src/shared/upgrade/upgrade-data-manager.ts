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
  /** the result of each check; undefined if there is no new version */
  readonly upgradeObserver = new Subject<UpgradeInfo | undefined>();
  /** the progress of the download, from 0 to 100 */
  readonly downloadProgress = new Subject<number>();
  private _downloading = false;

  /** Returns undefined if the running version is the latest. */
  async getUpgradeInfo(): Promise<UpgradeInfo | undefined> {
    const offer = await KIVApiNetwork.get<UpgradeInfo | undefined>("update", { clazz: UpgradeInfo });
    const upgrade = offer && this.isNewer(offer) ? offer : undefined;
    this.upgradeObserver.next(upgrade);
    return upgrade;
  }

  private isNewer({ version }: UpgradeInfo): boolean {
    // checked strictly, because the version is used in a file's path
    if (Version.isValid(version) && this.versionCompare(AppInfo.appVersion, version) < 0) return true;
    LogUtils.d(`upgrade error currentVersion = ${AppInfo.appVersion},  upgradeversion ${version}`);
    return false;
  }

  /** Checks for an upgrade. Optional ones are only shown if the user has started the check. */
  async checkAppUpgrade(manualCheck = false): Promise<UpgradeInfo | undefined> {
    const upgrade = await this.getUpgradeInfo();
    if (upgrade && (manualCheck || upgrade.forceUpdate === UpgradeInfo.FORCED_UPDATE)) {
      const { UpgradeDialog } = await import("./upgrade-dialog");
      void UpgradeDialog.show(upgrade);
    }
    return upgrade;
  }

  /** Downloads a new script bundle, which is used after the next start. */
  async checkScriptBundleUpgrade(): Promise<void> {
    pluginManager
      .preparePlugin(MAIN_PLUGIN)
      .catch((error) => LogUtils.e("UpgradeDataManager.checkScriptBundleUpgrade error = ", error));
  }

  /**
   * Compares versions. Returns a negative number if the first is lower, 0 if they are equal. If they only differ in
   * length, the shorter one is lower.
   */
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

  /** Downloads the upgrade and opens the system's installer. Returns whether this was possible. */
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

  /** Returns undefined if the download fails or its checksum is wrong. */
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
