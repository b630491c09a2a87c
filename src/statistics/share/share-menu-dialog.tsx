/*
 * A bottom sheet with up to two ways to share a report: sending it by WeChat, or opening the page
 * of members who may see it. The WeChat entry appears only after the native side has reported the
 * app as installed. Both handlers close the sheet before they act, and the sheet itself returns no
 * value.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { WxApi } from "@/base-business/native/wx-api";
import { BaseComponent } from "@/base-ui/base-component";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { showBottomSheet } from "@/base-ui/sheet/bottom-sheet";
import { BottomSheetHelper } from "@/base-ui/sheet/sheet-bars";
import { AssetImageView } from "@/base-ui/views/asset-image";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { SafeAreaBottomView } from "@/base-ui/views/safe-area-view";
import { KIVStyles } from "@/theme/kiv-styles";
import type { PictureName } from "@/theme/picture-names";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { StatisticsShareEmployeePage } from "./statistics-share-employee-page";

export interface ShareParams {
  /** Sends the report by WeChat. Each page decides what is sent. */
  onShareWx?: (() => void) | undefined;
}

/** Shows the ways to share a report. */
export class ShareMenuDialog extends BaseComponent<ShareParams> {
  static show(params: ShareParams): Promise<undefined> {
    return showBottomSheet<undefined>(<ShareMenuDialog {...params} />);
  }

  /**
   * Undefined until the check has answered, and also if it fails. Rendering treats that like
   * false, so the entry is left out. As this is a plain field, setting it must be followed by
   * requestRender.
   */
  private wxInstalled: boolean | undefined;

  override componentDidMount(): void {
    super.componentDidMount();
    WxApi.isWeChatInstalled()
      .then((installed) => {
        this.wxInstalled = installed;
        this.requestRender();
      })
      .catchIgnore();
  }

  private readonly handleShareToWx = (): void => {
    // The sheet goes first, so that pop can't hit something the callback opens. Without a
    // callback, the tap just closes the sheet.
    KIVNavigator.pop(undefined, false);
    this.props.onShareWx?.();
  };

  private readonly handleShareEmployee = (): void => {
    // now, since later something else may be on top
    KIVNavigator.pop(undefined, false);
    // The handler doesn't wait for the page, whose result isn't used here.
    void KIVNavigator.navigateToPage(<StatisticsShareEmployeePage />);
  };

  /**
   * flex: 1 divides the row evenly: two entries get half the width each, and the members' entry
   * alone gets all of it.
   */
  private _renderShareItem(image: PictureName, title: string, onTap: () => void): ReactNode {
    return (
      <KivView
        style={{ ...KIVStyles.centerChild, flex: 1, gap: Sizes.dp8, paddingVertical: Sizes.dp24 }}
        onClick={onTap}
      >
        <AssetImageView name={image} ignoreTheme={false} style={{ width: Sizes.dp44, height: Sizes.dp44 }} />
        <KivText style={TextStyles.t14NT1}>{title}</KivText>
      </KivView>
    );
  }

  override render(): ReactNode {
    return (
      <View style={{ ...KIVStyles.panelTopStyle, overflow: "hidden" }}>
        {BottomSheetHelper.createTitleBar("分享报表")}
        <View style={{ flexDirection: "row" }}>
          {this.wxInstalled && this._renderShareItem("share_wx", "微信好友", this.handleShareToWx)}
          {this._renderShareItem("share_members", "共享成员", this.handleShareEmployee)}
        </View>
        <SafeAreaBottomView />
      </View>
    );
  }
}
