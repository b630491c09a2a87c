/*
 * Offers the online consultation switch, the theme and signing out. The switch's state comes from
 * the service after mounting and is kept in two fields, one for whether the line is shown and one
 * for its value. A change goes to the service first and into the field afterwards, whereas the
 * theme is kept by `ThemeManager` and read from it when drawing. Both choices use the same options
 * sheet, which answers with indexes.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { errorSummary } from "@/base-business/error-text";
import { KivButton } from "@/base-ui/buttons/kiv-button";
import { DialogIndex, showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import { BasePage } from "@/base-ui/pages/base-page";
import { ListSettingItem, ListSettingItemStyle } from "@/base-ui/settings/list-setting-item";
import { showOptionsBottomSheet } from "@/base-ui/sheet/options-sheet";
import { OneRequest } from "@/base-ui/toast/one-request";
import { Toast } from "@/base-ui/toast/toast";
import { readOnce } from "@/bloc/page-news";
import { Colors } from "@/theme/colors";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { ThemeManager, ThemeNames } from "@/theme/theme-manager";
import { ClinicAgent } from "@/user-center/clinic-agent";
import { userCenter } from "@/user-center/user-center";
import { isAllSent } from "../clinic-change/all-sent";

/** the names for offline and online */
const onlineNames = ["关闭", "开启"];

export class SettingPage extends BasePage {
  /** only for doctors who consult online */
  private _showOnlineSwitch = false;
  /**
   * Converted with `Number`, it is the index into `onlineNames`: false is 0, "关闭", and true is 1,
   * "开启". The names must stay in this order.
   */
  private _onlineSwitchOn = false;
  private readonly signOut = new OneRequest();

  override getAppBarTitle(): string {
    return "设置";
  }
  override getBottomSafeAreaColor(): string {
    return Colors.window_bg;
  }

  override componentDidMount(): void {
    super.componentDidMount();
    // The online line stays hidden until the answer arrives, as its flag starts as false. The
    // subscription goes into the page's disposable bag, which ties it to the page.
    readOnce(() => ClinicAgent.getOnlineDoctorStatus())
      .subscribe(({ isOnlineDoctor, status }) => {
        this._showOnlineSwitch = !!isOnlineDoctor;
        // Any status other than 1 counts as offline.
        this._onlineSwitchOn = status === 1;
        this.requestRender();
      })
      .addToDisposableBag(this);
  }

  async _onChangeOnlineStatus(): Promise<void> {
    // A sheet that yields nothing gives an empty list here, and so an undefined `chosen`.
    const [chosen] =
      (await showOptionsBottomSheet({
        title: "网络接诊",
        options: onlineNames,
        initialSelectIndexes: new Set([Number(this._onlineSwitchOn)]),
      })) ?? [];
    // Compared with undefined because 0 is a valid choice, the one for going offline.
    if (chosen === undefined) return;
    const on = chosen === 1;
    // Choosing the present state again sends no request.
    if (on === this._onlineSwitchOn) return;
    try {
      await ClinicAgent.updateOnlineDoctorStatus(on);
    } catch (error) {
      // the doctor must know about it: if he is still online without knowing it, patients wait for him
      void Toast.show(errorSummary(error), { warning: true });
      // Leaves the field alone, so the line still shows the state from before the failed request.
      return;
    }
    // Reached only once the service has accepted the change.
    this._onlineSwitchOn = on;
    this.requestRender();
  }

  /** Lets the user choose the theme. The page updates itself. */
  async _onChangeSkin(): Promise<void> {
    // The current theme is used as an index into `ThemeNames`, and the chosen index goes back as
    // the theme. The order of the names therefore has to match the theme values.
    const [chosen] =
      (await showOptionsBottomSheet({
        title: "皮肤风格",
        options: ThemeNames,
        initialSelectIndexes: new Set([ThemeManager.getCurrentTheme()]),
      })) ?? [];
    if (chosen !== undefined) ThemeManager.setTheme(chosen);
  }

  private async logout(): Promise<void> {
    const answer = await showQueryDialog("确定退出登录？", "", "退出登录");
    // `isAllSent` is asked only after the user has confirmed, and signing out goes ahead only if
    // it answers true. Changing the order would run that check even for a user who cancels.
    if (answer === DialogIndex.positive && (await isAllSent()))
      await this.signOut.run("正在退出", () => userCenter.logout());
  }

  /**
   * The theme's name is fetched on each render instead of being held in a field, so a render after
   * a change shows the new one.
   */
  override renderContent(): ReactNode {
    return (
      <View style={{ flex: 1 }}>
        {this._showOnlineSwitch && (
          <ListSettingItem
            title="网络接诊"
            content={onlineNames[Number(this._onlineSwitchOn)]}
            itemStyle={ListSettingItemStyle.expandIcon}
            bottomLine
            onClick={() => void this._onChangeOnlineStatus()}
          />
        )}
        <ListSettingItem
          title="皮肤风格"
          content={ThemeManager.getCurrentThemeName()}
          itemStyle={ListSettingItemStyle.expandIcon}
          onClick={() => void this._onChangeSkin()}
        />
        <KivButton
          text="退出登录"
          textStyle={TextStyles.t16NR2}
          pressColor={Colors.buttonPressed}
          style={{
            height: Sizes.listItemHeight,
            marginTop: Sizes.dp8,
            borderRadius: 0,
            backgroundColor: Colors.white,
          }}
          onClick={() => void this.logout()}
        />
      </View>
    );
  }
}
