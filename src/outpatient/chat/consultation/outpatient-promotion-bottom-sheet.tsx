import { View } from "@host";
import type { ReactNode } from "react";
import { errorToStr } from "@/base-business/error-text";
import { BaseComponent } from "@/base-ui/base-component";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { showBottomSheet } from "@/base-ui/sheet/bottom-sheet";
import { BottomSheetHelper } from "@/base-ui/sheet/sheet-bars";
import { LoadingDialog } from "@/base-ui/toast/loading-dialog";
import { Toast } from "@/base-ui/toast/toast";
import { ToolBar, ToolBarButtonStyle1 } from "@/base-ui/tool-bar/tool-bar";
import { IconFontView } from "@/base-ui/views/icon-font";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { SafeAreaBottomView } from "@/base-ui/views/safe-area-view";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { OutpatientAgent } from "@/outpatient/data/outpatient-agent";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { durationText, minuteMs } from "../data/duration-text";

/** in minutes */
const _options = [15, 30, 45, 60, 120, 180, 360, 720, 1440];

const _timeToStr = (minutes = 0): string => durationText(minutes * minuteMs);

/** Gives the patient more time than he has paid for. */
export class OutpatientPromotionBottomSheet extends BaseComponent<{ consultationId: string }, { minutes?: number }> {
  override state: { minutes?: number } = {};

  /** Answers the minutes that were given. */
  static show(consultationId: string): Promise<number | undefined> {
    return showBottomSheet<number>(<OutpatientPromotionBottomSheet consultationId={consultationId} />);
  }

  private async _onClickPromotion(minutes: number): Promise<void> {
    const loading = new LoadingDialog("正在赠送");
    loading.show();
    try {
      await OutpatientAgent.consultationPromotion(this.props.consultationId, minutes);
    } catch (error) {
      await loading.hide(false);
      return void Toast.show(`赠送失败${errorToStr(error)}`, { warning: true });
    }
    await loading.hide(false);
    // at once: taps pass through a toast, and a second one would give the time again
    KIVNavigator.pop(minutes);
    void Toast.show(`已赠送${_timeToStr(minutes)}时长`, { success: true });
  }

  override render(): ReactNode {
    const { minutes: chosen } = this.state;
    return (
      <View style={{ ...KIVStyles.panelTopStyle, flexShrink: 1, height: 480, overflow: "hidden" }}>
        {BottomSheetHelper.createTitleBar("赠送时长")}
        <KivScrollView style={KIVStyles.flex1}>
          {_options.map((minutes) => (
            <KivView
              key={minutes}
              style={{
                ...KIVStyles.rowAlignCenterSpaceBetween,
                ...KIVStyles.bottomLine,
                height: Sizes.listItemHeight,
                marginLeft: Sizes.listHorizontalMargin,
                paddingRight: Sizes.listHorizontalMargin,
              }}
              onClick={() => this.setState({ minutes })}
            >
              <KivText style={minutes === chosen ? TextStyles.t16NM : TextStyles.t16NT1}>
                {`赠送${_timeToStr(minutes)}`}
              </KivText>
              {minutes === chosen && (
                <IconFontView name="Positive_Selected" size={Sizes.dp14} color={Colors.mainColor} />
              )}
            </KivView>
          ))}
        </KivScrollView>
        <ToolBar>
          <ToolBarButtonStyle1
            text={`确认赠送${_timeToStr(chosen)}`}
            onClick={chosen ? () => void this._onClickPromotion(chosen) : undefined}
          />
        </ToolBar>
        <SafeAreaBottomView />
      </View>
    );
  }
}
