import { AppShowEvent, eventCenter, HomePageFirstShowEvent, NavigatorReadyEvent } from "@/base-business/event-center";
import { bugly } from "@/base-business/native/bugly";
import { KivPlatformMix } from "@/base-business/native/kiv-platform-mix";
import { statManager } from "@/base-business/native/stat-manager";
import { WxApi } from "@/base-business/native/wx-api";
import { sharedPreferences } from "@/base-business/preferences";
import { pushManager } from "@/base-business/push/push-manager";
import { upgradeDataManager } from "@/shared/upgrade/upgrade-data-manager";
import { urlDispatcher } from "@/url-dispatcher/url-dispatcher";

/** 1 once the service agreement and the privacy policy have been accepted on this device */
export const licenseAgreeFlag = "license_agree_flag";

/**
 * Starts services at certain moments, such as the first page or the user's consent. Reporting a moment again has no
 * effect.
 */
export class BootLoader {
  private _waitAppShow = true;
  private _hasInitAfterLicenseAgreement = false;
  private _waitHomePageShow = true;

  onAppStart(): void {
    urlDispatcher.init();
    this._initAfterLicenseAgreement();
  }

  /** Starts services that send data to third parties, which needs the user's consent. */
  async _initAfterLicenseAgreement(): Promise<void> {
    if (sharedPreferences.getInt(licenseAgreeFlag) !== 1 || this._hasInitAfterLicenseAgreement) return;
    this._hasInitAfterLicenseAgreement = true;
    pushManager.init();
    await WxApi.registerApp();
    statManager.init();
    bugly.init();
  }

  onNavigatorReady(): void {
    eventCenter.post(new NavigatorReadyEvent());
  }

  onAppShow(): void {
    eventCenter.post(new AppShowEvent());
    if (!this._waitAppShow) return;
    this._waitAppShow = false;
    KivPlatformMix.bundleFirstFrameReady();
  }

  onHomePageShow(): void {
    if (!this._waitHomePageShow) return;
    this._waitHomePageShow = false;
    eventCenter.post(new HomePageFirstShowEvent());
    upgradeDataManager.checkAppUpgrade().catchIgnore();
    upgradeDataManager.checkScriptBundleUpgrade();
  }
}

export const bootLoader = new BootLoader();
