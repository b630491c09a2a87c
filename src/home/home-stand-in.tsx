/*
 * Draws a plain list under the clinic's name: one row shows the employee, and two rows lead to the
 * choice of the clinic and to the settings. It keeps no state, so the names are read from the user
 * center while drawing, and the title is empty without a clinic.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { BasePage } from "@/base-ui/pages/base-page";
import { latePage } from "@/base-ui/pages/late-page";
import { ListSettingItem, ListSettingItemStyle } from "@/base-ui/settings/list-setting-item";
import { Colors } from "@/theme/colors";
import { URLProtocols } from "@/url-dispatcher/url-protocols";
import { userCenter } from "@/user-center/user-center";

/** Leads to what there is until the home page with its modules stands in its place. */
export class HomeStandIn extends BasePage {
  override getAppBarTitle(): string {
    return userCenter.clinic?.displayName ?? "";
  }
  override getAppBarBackIconStatus(): boolean {
    return false;
  }
  override getBottomSafeAreaColor(): string {
    return Colors.window_bg;
  }

  /**
   * The settings page is imported inside a function, so its module isn't loaded together with this
   * one. Navigation isn't awaited, which `void` makes plain.
   */
  override renderContent(): ReactNode {
    return (
      <View style={{ flex: 1 }}>
        <ListSettingItem title="当前员工" content={userCenter.employee?.name} bottomLine />
        <ListSettingItem
          title="切换门店"
          itemStyle={ListSettingItemStyle.expandIcon}
          bottomLine
          onClick={() => void KIVNavigator.navigateToPage(URLProtocols.CLINIC_CHANGE)}
        />
        <ListSettingItem
          title="设置"
          itemStyle={ListSettingItemStyle.expandIcon}
          onClick={() =>
            void KIVNavigator.navigateToPage(latePage(() => import("./settings/setting-page"), "SettingPage"))
          }
        />
      </View>
    );
  }
}
