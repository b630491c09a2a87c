/*
 * Draws the tab with the employee's name, picture and role, followed by rows that lead to other
 * pages. The employee is taken once when the page is created, while the clinic is read at each
 * rendering and decides the role text, the branch shown and whether the row for online
 * consultation appears. News of an upgrade arrives by subscription and adds a mark to the last
 * row. The target pages, apart from one opened by URL, are imported only when they are needed.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { BasePage } from "@/base-ui/pages/base-page";
import { latePage } from "@/base-ui/pages/late-page";
import { ListSettingItem, ListSettingItemStyle } from "@/base-ui/settings/list-setting-item";
import { pxToDp, UiUtils } from "@/base-ui/utils/ui-utils";
import { AssetImageView } from "@/base-ui/views/asset-image";
import { BadgeMark } from "@/base-ui/views/badge";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { LogUtils } from "@/common-base-module/log";
import { type UpgradeInfo, upgradeDataManager } from "@/shared/upgrade/upgrade-data-manager";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { URLProtocols } from "@/url-dispatcher/url-protocols";
import type { Clinic } from "@/user-center/clinic";
import { ModuleRolesId } from "@/user-center/clinic-codes";
import { userCenter } from "@/user-center/user-center";
import { Portrait } from "./portrait";

/** The tab with the employee's own data and settings. */
export class UserCenterPage extends BasePage {
  /**
   * A snapshot from the creation of the page. Later changes in userCenter don't reach it, not even
   * when the page renders again.
   */
  private _employee = userCenter.employee;
  private _upgradeInfo: UpgradeInfo | undefined;

  override pageName(): string {
    return "UserCenterPage";
  }
  /**
   * The header with the employee's data takes the place of the bar.
   */
  override getAppBar(): ReactNode {
    return null;
  }
  override getShowStatusBar(): boolean {
    // the header's picture lies under the status bar
    return false;
  }
  override getShowBottomSafeArea(): boolean {
    return false;
  }

  override componentDidMount(): void {
    super.componentDidMount();
    LogUtils.d(`UserCenterPage employee = ${JSON.stringify(this._employee)}`);
    // The order matters: the subscription exists before the information is requested, so a report
    // that follows from the request finds its listener. The handler stores the upgrade and renders
    // again, since assigning the field alone wouldn't update the last row.
    upgradeDataManager.upgradeObserver
      .subscribe((upgrade) => {
        this._upgradeInfo = upgrade;
        this.requestRender();
      })
      .addToDisposableBag(this);
    // The result isn't used here, because the page gets its data from the observer. If the request
    // fails, the row simply has no mark.
    upgradeDataManager.getUpgradeInfo().catchIgnore();
  }

  override renderContent(): ReactNode {
    // Returns a handler instead of navigating, so that building the rows opens nothing. The
    // parameter's type is borrowed from the navigator, which accepts a URL as well as a late page,
    // and the rows use both.
    const open = (page: Parameters<typeof KIVNavigator.navigateToPage>[0]) => () =>
      void KIVNavigator.navigateToPage(page);
    const { clinic } = userCenter;
    const row = {
      titleStyle: TextStyles.t16NT1,
      itemStyle: ListSettingItemStyle.expandIcon,
      contentStyle: { alignItems: "flex-end" },
    } as const;
    // The row for online consultation depends on the doctor's role in the current clinic, so it
    // can come and go when the clinic changes. In the last row, contentBuilder stays undefined
    // until an upgrade is known, and then builds the mark.
    return (
      <KivScrollView style={{ flex: 1 }}>
        {this._renderUserInfo(clinic)}
        <ListSettingItem
          {...row}
          title="切换门店"
          content={clinic?.displayName}
          contentTextStyle={TextStyles.t16NT3}
          onClick={open(
            latePage(() => import("../clinic-change/clinic-change-page"), "ClinicChangePage", { title: "切换门店" }),
          )}
        />
        <View style={{ height: Sizes.dp8 }} />
        <ListSettingItem {...row} title="今日工作" bottomLine onClick={open(URLProtocols.STAT_SUMMARY)} />
        {clinic?.canOfRole(ModuleRolesId.ROLE_DOCTOR_ID) && (
          <ListSettingItem
            {...row}
            title="网络咨询设置"
            bottomLine
            onClick={open(latePage(() => import("./online-doctor-config-page"), "OnlineDoctorConfigPage"))}
          />
        )}
        <ListSettingItem
          {...row}
          title="消息设置"
          bottomLine
          onClick={open(latePage(() => import("./message-settings"), "MessageSettings"))}
        />
        <ListSettingItem
          {...row}
          title="设置"
          onClick={open(latePage(() => import("../settings/setting-page"), "SettingPage"))}
        />
        <View style={{ height: Sizes.dp8 }} />
        <ListSettingItem
          {...row}
          title="关于我们"
          contentBuilder={this._upgradeInfo && (() => <NewVersion />)}
          onClick={open(latePage(() => import("./about-me"), "AboutMe"))}
        />
      </KivScrollView>
    );
  }

  /**
   * Also works without an employee: the name is then empty, the picture falls back to the
   * portrait's own drawing, and the second line holds at most the role.
   */
  private _renderUserInfo(clinic: Clinic | undefined): ReactNode {
    const { name = "", mobile, headImgUrl } = this._employee ?? {};
    // As the page leaves out the status bar, the top padding adds its height, which keeps the text
    // below it while the picture reaches the screen's edge. The picture is the first child and
    // positioned absolutely, so it takes no room and lies behind the rest. Its height is fixed and
    // doesn't follow the header's. Role and phone number are filtered before joining, so a missing
    // one leaves no stray comma.
    return (
      <View
        style={{
          ...KIVStyles.rowAlignCenter,
          gap: Sizes.dp12,
          paddingTop: UiUtils.safeStatusHeight() + Sizes.dp20,
          paddingBottom: Sizes.dp24,
          paddingHorizontal: Sizes.listHorizontalMargin,
        }}
      >
        <AssetImageView
          name="self_user_bg"
          ignoreTheme={false}
          resizeMode="stretch"
          style={{ position: "absolute", left: 0, top: 0, width: "100%", height: pxToDp(160) }}
        />
        <Portrait name={name} picture={headImgUrl} />
        <View style={{ flex: 1, gap: Sizes.dp2 }}>
          <KivText style={TextStyles.t18MT1} numberOfLines={1}>
            {name}
          </KivText>
          <KivText style={TextStyles.t14NT2} numberOfLines={1}>
            {[clinic?.roleText, mobile].filter(Boolean).join("，")}
          </KivText>
        </View>
      </View>
    );
  }
}

/**
 * May stand below the class that uses it, because the name is looked up only during rendering,
 * when the module has been evaluated. Calling it while the module loads would fail, as a const
 * isn't usable before its line.
 */
const NewVersion = (): ReactNode => (
  <View style={{ ...KIVStyles.rowAlignCenter, gap: Sizes.dp6 }}>
    <BadgeMark value="" />
    <KivText style={TextStyles.t16NT3}>有新版本</KivText>
  </View>
);
