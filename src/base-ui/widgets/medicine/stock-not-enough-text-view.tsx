/*
 * Shows a short warning when goods run low and anchors a bubble with the operations for that line.
 * A tap on the warning leads through explain to a toast with the stock's tips. The bubble is
 * opened from outside, by a ref and showOperateTip. Both ways close the keyboard first, and the
 * bubble's position is measured only after that, since the line may have moved.
 */
import { type HostNode, host, View } from "@host";
import { Component, createRef, type ReactNode } from "react";
import { firstValueFrom } from "rxjs";
import { delayed } from "@/common-base-module/async";
import type { StockInfo } from "@/data/goods/goods-stock";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { KivTextInput } from "../../text-input/kiv-text-input";
import { OverlayTips } from "../../toast/overlay-tips";
import { Toast } from "../../toast/toast";
import { UIUtils } from "../../utils/ui-utils";
import { GridView } from "../../views/grid-view";
import { KivText } from "../../views/kiv-text";
import { KivView } from "../../views/kiv-view";

export interface LineOperation {
  /**
   * Also the key of the cell in the bubble, so the texts in one list must differ.
   */
  text: string;
  handleClick(): void;
}

export interface StockNotEnoughTextViewProps {
  /**
   * Without it no mark is drawn, but the bubble can still be opened.
   */
  goodsStock?: StockInfo | undefined;
  /** what the mark says */
  text?: string | undefined;
  /** whether the bubble has content */
  hasOtherOperate?: boolean | undefined;
  /**
   * A string is shown as it is; a list becomes a grid of buttons.
   */
  tipContent?: string | LineOperation[] | undefined;
  /** colour of the bubble */
  bgColor?: string | undefined;
}

/** Marks a line whose stock is too low. The bubble with the line's operations points at this mark. */
export class StockNotEnoughTextView extends Component<StockNotEnoughTextViewProps> {
  /**
   * Sits on the outer view, which is rendered even when there is no mark, so the bubble has a
   * place to point at.
   */
  private readonly _viewRef = createRef<HostNode>();
  private readonly _overTipsRef = createRef<OverlayTips>();

  /** Opens the bubble. `callback` is called with true at the start, and with false when the bubble opens. */
  async showOperateTip(callback?: (busy: boolean) => void): Promise<void> {
    callback?.(true);
    if (KivTextInput.focusInput) await closeKeyboard();
    // Not awaited, so the callback gets false without waiting for the measuring inside. A caller
    // that disabled something on true gets false even if there is no bubble to show.
    if (this.props.hasOtherOperate) void this._showOperateTip();
    callback?.(false);
  }

  private async _showOperateTip(): Promise<void> {
    const { tipContent = "", bgColor } = this.props;
    const layout = await UIUtils.measureInWindow(this._viewRef.current).catchIgnore();
    // If the place can't be measured, for instance because the view is gone, no bubble opens and
    // no error reaches the caller.
    if (!layout) return;
    const content = typeof tipContent === "string" ? tipContent : () => this._createTipContent(tipContent);
    const look = { backgroundColor: bgColor, borderRadius: Sizes.dp4, hideBorder: true };
    // The ref passed along gives _hideTips its hold on the open bubble.
    void OverlayTips.show(content, layout, look, this._overTipsRef);
  }

  readonly _showTip = (): void => {
    void Toast.show(this.props.goodsStock?.tips ?? "", { warning: true });
  };

  private readonly explain = async (): Promise<void> => {
    if (KivTextInput.focusInput) await closeKeyboard();
    this._showTip();
  };

  async _hideTips(): Promise<void> {
    void this._overTipsRef.current?.hide();
  }

  private _createTipContent(operations: LineOperation[]): ReactNode {
    // Counts the cells that fit between the side margins. If dp16 is 16 and dp80 is 80, a window
    // of 360 gives 328 / 80, so 4; two operations then take only 2 columns. operationWidth is
    // declared at the end of the module, which works because this runs long after loading.
    const perRow = Math.floor((host.window.width - 2 * Sizes.dp16) / operationWidth);
    return (
      <GridView
        crossAxisCount={Math.min(perRow, operations.length)}
        itemWidth={operationWidth}
        itemHeight={Sizes.dp44}
        rowStyle={{ justifyContent: "flex-start" }}
      >
        {operations.map(({ text, handleClick }) => (
          <KivView
            key={text}
            style={{ ...KIVStyles.centerChild, flex: 1 }}
            onClick={() => {
              // Hiding is started first but not awaited, so the operation runs within the same
              // tap.
              void this._hideTips();
              handleClick();
            }}
          >
            <KivText style={TextStyles.t14NW}>{text}</KivText>
          </KivView>
        ))}
      </GridView>
    );
  }

  override render(): ReactNode {
    const { goodsStock, text = "库存不足" } = this.props;
    return (
      <View ref={this._viewRef}>
        {goodsStock && !goodsStock.stockEnough && (
          <KivText style={TextStyles.t14NT1.copyWith({ color: Colors.Y2 })} onClick={() => void this.explain()}>
            {text}
          </KivText>
        )}
      </View>
    );
  }
}

/** Closes the keyboard first, because that moves the lines. */
async function closeKeyboard(): Promise<void> {
  // The blur takes effect at once, but the layout needs time to settle, so callers go on only
  // after the delay. Measuring earlier could give the line's old place.
  KivTextInput.focusInput?.blur();
  await firstValueFrom(delayed(200));
}

/** room for four characters and the space around them */
const operationWidth = Sizes.dp80;
