/*
 * Lets the doctor pick a length of time and gives it to the patient, at most once even if a reply
 * is lost. The choice lives in the component's state, and confirming it hands both the request and
 * a lookup to one `SureRequest`. The lookup compares the minutes given by now with those given at
 * opening, which tells whether an earlier try got through. Success closes the sheet with the
 * minutes given; a failure leaves it open for another try.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { errorToStr } from "@/base-business/error-text";
import { BaseComponent } from "@/base-ui/base-component";
import { closePageOf } from "@/base-ui/navigator/close-page-of";
import { showBottomSheet } from "@/base-ui/sheet/bottom-sheet";
import { BottomSheetHelper } from "@/base-ui/sheet/sheet-bars";
import { SureRequest } from "@/base-ui/toast/sure-request";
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

/**
 * Takes undefined as 0, so that the confirm button has a text before anything is chosen.
 */
const _timeToStr = (minutes = 0): string => durationText(minutes * minuteMs);

/**
 * `givenBefore` and `readGiven` must count the same running total in minutes, since their
 * difference is taken as the gift.
 */
interface PromotionProps {
  consultationId: string;
  /** Reads how many minutes were given to the patient so far. */
  readGiven: () => Promise<number>;
  /** the minutes that were already given when this dialog opened */
  givenBefore: number;
}

/** Gives the patient more time than he has paid for. */
export class OutpatientPromotionBottomSheet extends BaseComponent<PromotionProps, { minutes?: number }> {
  override state: { minutes?: number } = {};
  /**
   * Kept for the life of the sheet, not made per tap: a later try has to know that an earlier one
   * ended without a clear reply.
   */
  private readonly giving = new SureRequest();

  /** Answers the minutes that were given. */
  static show(props: PromotionProps): Promise<number | undefined> {
    return showBottomSheet<number>(<OutpatientPromotionBottomSheet {...props} />);
  }

  /**
   * Works out what an earlier try has given. With 40 before and 70 now it answers 30. No rise
   * gives 0, which becomes undefined, meaning that nothing was given; a lower total is treated the
   * same way. It is an arrow function because it is passed on as a bare value and still needs
   * `this.props`.
   */
  private readonly lookUp = async (): Promise<number | undefined> => {
    const { readGiven, givenBefore } = this.props;
    return Math.max((await readGiven()) - givenBefore, 0) || undefined;
  };

  private async _onClickPromotion(minutes: number): Promise<void> {
    // Answers the minutes, so that a direct success and a lookup yield the same kind of value.
    const give = async () => {
      await OutpatientAgent.consultationPromotion(this.props.consultationId, minutes);
      return minutes;
    };
    try {
      // `given` may differ from the chosen time, if an earlier try has succeeded after all
      const given = await this.giving.once("正在赠送", give, this.lookUp);
      // Without a result there is nothing to announce, and the sheet stays open.
      if (!given) return;
      // close before the toast: a second tap would give the time again
      closePageOf(this, given);
      void Toast.show(`已赠送${_timeToStr(given)}时长`, { success: true });
    } catch (error) {
      // The sheet isn't closed here, so the next tap uses the same `giving` and can find out what
      // became of this try.
      void Toast.show(`赠送失败${errorToStr(error)}`, { warning: true });
    }
  }

  override render(): ReactNode {
    // Undefined until a row is tapped. The confirm button then has no click handler, so
    // `_onClickPromotion` never gets an empty choice.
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
