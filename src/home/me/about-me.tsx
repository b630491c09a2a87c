/*
 * Shows the application's version, a row that checks for an update, and two rows that open the
 * agreements. Upgrade information reaches the page by subscription and fills the content of the
 * update row. A tap on that row starts a separate check, whose outcome is told in a toast unless
 * an upgrade was found.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { AppInfo } from "@/base-business/app-info";
import { errorToStr } from "@/base-business/error-text";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { BasePage } from "@/base-ui/pages/base-page";
import { latePage } from "@/base-ui/pages/late-page";
import { ListSettingItem, ListSettingItemStyle } from "@/base-ui/settings/list-setting-item";
import { OneRequest } from "@/base-ui/toast/one-request";
import { Toast } from "@/base-ui/toast/toast";
import { AssetImageView } from "@/base-ui/views/asset-image";
import { KivText } from "@/base-ui/views/kiv-text";
import { type UpgradeInfo, upgradeDataManager } from "@/shared/upgrade/upgrade-data-manager";
import { Colors } from "@/theme/colors";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";

/** Information about the application: version and agreements. */
export class AboutMe extends BasePage {
  /**
   * Stays undefined until the observer reports an upgrade. Only the subscription writes it, not
   * the check that the user starts.
   */
  private _upgradeInfo: UpgradeInfo | undefined;
  private readonly check = new OneRequest();

  override getAppBarTitle(): string {
    return "关于我们";
  }
  override pageName(): string {
    return "AboutMe";
  }
  override getBottomSafeAreaColor(): string {
    return Colors.window_bg;
  }

  /**
   * Subscribes before it asks for the information, so that nothing published in answer to the
   * request is missed. The subscription goes into the page's disposable bag and so doesn't outlive
   * the page.
   */
  override componentDidMount(): void {
    super.componentDidMount();
    upgradeDataManager.upgradeObserver
      .subscribe((upgrade) => {
        this._upgradeInfo = upgrade;
        this.requestRender();
      })
      .addToDisposableBag(this);
    upgradeDataManager.getUpgradeInfo().catchIgnore();
  }

  /**
   * The result is wrapped in an object to tell two cases apart: { found: undefined } means that
   * the check ran and found nothing, while a bare undefined means that it didn't run. Without the
   * wrapper, a second tap during a check would claim that the version is the latest.
   */
  async _checkUpdate(): Promise<void> {
    try {
      // undefined if a check was already running, which shows its own result
      const upgrade = await this.check.run("正在检查", async () => ({
        found: await upgradeDataManager.checkAppUpgrade(true),
      }));
      if (upgrade && !upgrade.found) void Toast.show("已经是最新版本", { success: true });
    } catch (error) {
      void Toast.show(`检查失败:${errorToStr(error)}`, { warning: true });
    }
  }

  /**
   * Rendering calls this with a name and gets the tap handler back. The module with the documents
   * is imported only when the page is opened, and the name must be one of its exports.
   */
  private readonly openDocument = (name: "UserServiceAgreementPage" | "PrivacyPolicyPage") => () =>
    void KIVNavigator.navigateToPage(latePage(() => import("@/login/document-pages"), name));

  override renderContent(): ReactNode {
    // Without "as const", alignItems would widen to string and no longer fit the style's type.
    const row = {
      titleStyle: TextStyles.t16NT1,
      itemStyle: ListSettingItemStyle.expandIcon,
      contentStyle: { alignItems: "flex-end" },
    } as const;
    return (
      <View style={{ flex: 1 }}>
        <View style={{ alignItems: "center", gap: Sizes.dp12, paddingTop: Sizes.dp40, paddingBottom: Sizes.dp32 }}>
          <AssetImageView name="login_log_v2" ignoreTheme={false} style={{ width: Sizes.dp72, height: Sizes.dp104 }} />
          <KivText style={TextStyles.t14NT3}>{`版本 ${AppInfo.appVersion}`}</KivText>
        </View>
        <ListSettingItem
          {...row}
          title="检查更新"
          content={this._upgradeInfo && `有新版本 ${this._upgradeInfo.version}`}
          contentTextStyle={TextStyles.t16NM}
          bottomLine
          onClick={() => void this._checkUpdate()}
        />
        <ListSettingItem
          {...row}
          title="用户服务协议"
          bottomLine
          onClick={this.openDocument("UserServiceAgreementPage")}
        />
        <ListSettingItem {...row} title="隐私保护政策" onClick={this.openDocument("PrivacyPolicyPage")} />
      </View>
    );
  }
}
