/*
 * Shows an explanation as a transparent page of its own, with a bubble beside the anchor and an
 * arrow pointing at it. The bubble's width is unknown until it has been laid out, so it is first
 * drawn invisibly, then measured, placed by placeTip and drawn again. Taps end in hide, which
 * closes the page with the answer that show's caller awaits. A static field refers to the newest
 * open bubble, so that other code can reach it.
 */
import { type HostRect, host, type StyleProp, View } from "@host";
import type { ReactNode, Ref } from "react";
import { Colors } from "@/theme/colors";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { BaseComponent } from "../base-component";
import { RichArrowView } from "../buttons/arrow-view";
import { closePageOf } from "../navigator/close-page-of";
import { KIVNavigator } from "../navigator/kiv-navigator";
import { TransitionType } from "../navigator/route";
import { KivText } from "../views/kiv-text";

export interface OverlayTipsOptions {
  backgroundColor?: string | undefined;
  /**
   * Falls back to Sizes.dp4.
   */
  borderRadius?: number | undefined;
  /** True for a black bubble, which needs no border. */
  hideBorder?: boolean | undefined;
  textStyle?: StyleProp;
  arrowSize?: number | undefined;
}

interface OverlayTipsProps extends OverlayTipsOptions {
  /**
   * A string gets the standard text style and padding; a function draws its own content and must
   * bring its own spacing, and textStyle doesn't reach it.
   */
  tips: string | (() => ReactNode);
  layout: HostRect;
}

/** The least distance between the arrow's middle and the ends of the bubble. */
const arrowMargin = 20;

/**
 * Centres a bubble on its anchor as far as the window's edges allow, and points the arrow at the anchor. `arrow` is the
 * distance from the bubble's left end.
 */
export function placeTip(
  anchor: Pick<HostRect, "x" | "width">,
  width: number,
  windowWidth = host.window.width,
): { left: number; arrow: number } {
  // Example with dp16 as 16, a window 375 wide, a bubble of 200 and an anchor at x 340 with width
  // 20: the centre is 350, and left would be 250 but is held at 159. The arrow would need to be
  // 191 from the left end and stops at 180, which is 20 from the right end.
  const center = anchor.x + anchor.width / 2;
  // The left margin is applied last, so it wins if the bubble is too wide for both.
  const left = Math.max(Math.min(center - width / 2, windowWidth - Sizes.dp16 - width), Sizes.dp16);
  // For a bubble narrower than twice arrowMargin this would be negative; zero keeps the arrow in
  // the middle.
  const reach = Math.max(width / 2 - arrowMargin, 0);
  return { left, arrow: width / 2 + Math.max(Math.min(center - left - width / 2, reach), -reach) };
}

/** A bubble that explains the view it points at. The next tap closes it. */
export class OverlayTips extends BaseComponent<OverlayTipsProps> {
  /** the open bubble that was shown last */
  static currentInstance: OverlayTips | undefined;

  /**
   * Undefined until the first layout; the bubble is transparent for that long.
   */
  private place: { left: number; arrow: number } | undefined;
  /**
   * Set by the first hide, so a second tap while the page closes can't close anything again or
   * change the answer.
   */
  private _hidden = false;

  /**
   * `layout` is the position of the explained view in the window. Answers true if the bubble was tapped, false if the
   * tap was elsewhere.
   */
  static show(
    tips: OverlayTipsProps["tips"],
    layout: HostRect,
    options: OverlayTipsOptions = {},
    ref?: Ref<OverlayTips>,
  ): Promise<boolean | undefined> {
    // The options come first in the element, so they can't replace the tips or the layout.
    return KIVNavigator.navigateToPage<boolean>(<OverlayTips {...options} ref={ref} tips={tips} layout={layout} />, {
      transitionType: TransitionType.none,
      backgroundColor: 0,
      alignItems: "stretch",
      autoBlurText: false,
    });
  }

  constructor(props: OverlayTipsProps) {
    super(props);
    OverlayTips.currentInstance = this;
  }

  override componentWillUnmount(): void {
    super.componentWillUnmount();
    // A newer bubble may have taken the field already, and its entry must survive this one's
    // unmounting.
    if (OverlayTips.currentInstance === this) OverlayTips.currentInstance = undefined;
  }

  /**
   * Gives up the static field before the page has closed, so nobody picks up a bubble that is on
   * its way out.
   */
  async hide(result = false): Promise<void> {
    if (this._hidden) return;
    this._hidden = true;
    if (OverlayTips.currentInstance === this) OverlayTips.currentInstance = undefined;
    await closePageOf(this, result);
  }

  override render(): ReactNode {
    const { layout } = this.props;
    // The bubble goes to the side with more room. In a window 800 high, an anchor at y 500 with
    // height 40 has its middle at 520, past 400, so the bubble sits above, in a strip from 0 to
    // 500 that is filled from the bottom. An anchor exactly in the middle gets it below.
    const above = layout.y + layout.height / 2 > host.window.height / 2;
    return (
      <View style={{ flex: 1 }} onClick={() => this.hide()}>
        <View
          style={{
            position: "absolute",
            left: 0,
            right: 0,
            alignItems: "flex-start",
            pointerEvents: "box-none",
            ...(above ? { top: 0, height: layout.y, justifyContent: "flex-end" } : { top: layout.y + layout.height }),
          }}
        >
          {this.renderBubble(above)}
        </View>
      </View>
    );
  }

  private renderBubble(above: boolean): ReactNode {
    const { tips, layout, arrowSize = Sizes.dp20, borderRadius = Sizes.dp4, textStyle } = this.props;
    // Black bubbles lose their border by default; an explicit hideBorder of false still gives them
    // one.
    const { backgroundColor = Colors.black, hideBorder = backgroundColor === Colors.black } = this.props;
    // Pulls the arrow over the bubble's edge, so that with its higher zIndex it covers the border
    // line where the two meet.
    const overlap = { [above ? "marginTop" : "marginBottom"]: -Sizes.dp1 };
    // place.arrow is measured to the arrow's middle, hence the half size taken off.
    const arrow = (
      <View
        style={{ alignSelf: "flex-start", marginLeft: (this.place?.arrow ?? 0) - arrowSize / 2, zIndex: 1, ...overlap }}
      >
        <RichArrowView
          size={arrowSize}
          rotate={above ? 180 : 0}
          backgroundColor={backgroundColor}
          borderColor={hideBorder ? backgroundColor : Colors.P3}
          borderSize={hideBorder ? 0 : Sizes.dp1}
        />
      </View>
    );
    // The width limit leaves dp16 on both sides, the same margins that placeTip keeps.
    return (
      <View
        style={{
          maxWidth: host.window.width - 2 * Sizes.dp16,
          marginLeft: this.place?.left,
          opacity: this.place ? 1 : 0,
        }}
        onLayout={({ layout: own }) => {
          // Placing the bubble can itself cause another layout. Only the first one counts, so the
          // bubble doesn't move later even if its content changes size.
          if (this.place) return;
          this.place = placeTip(layout, own.width);
          this.requestRender();
        }}
        onClick={() => this.hide(true)}
      >
        {!above && arrow}
        <View
          style={{
            overflow: "hidden",
            borderRadius,
            backgroundColor,
            borderWidth: hideBorder ? 0 : Sizes.dp1,
            borderColor: Colors.P3,
          }}
        >
          {typeof tips === "string" ? (
            <KivText
              style={[TextStyles.t14NW, { paddingHorizontal: Sizes.dp10, paddingVertical: Sizes.dp8 }, textStyle]}
            >
              {tips}
            </KivText>
          ) : (
            tips()
          )}
        </View>
        {above && arrow}
      </View>
    );
  }
}
