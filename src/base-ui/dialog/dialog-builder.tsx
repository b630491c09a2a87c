/*
 * Puts together the app's standard dialog and shows it through the navigator. A caller sets the
 * fields of a `DialogBuilder` and then calls `show`, which builds the box from a body and a bar of
 * buttons. The promise settles when the navigator closes the dialog: a standard button answers
 * with its `DialogIndex`, unless `onClick` takes over the closing.
 */
import { type Style, type StyleProp, View } from "@host";
import type { ReactElement, ReactNode } from "react";
import { Colors } from "@/theme/colors";
import { createShadowStyle, flattenStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { type TextStyle, TextStyles } from "@/theme/text-styles";
import { AccessibilityLabelType } from "../host-views/accessibility-label-type";
import { type DialogOptions, KIVNavigator } from "../navigator/kiv-navigator";
import { pxToDp } from "../utils/ui-utils";
import { KivText } from "../views/kiv-text";
import { KivScrollView } from "../views/scroll-view";
import { DialogButtonBuilder, DialogIndex } from "./dialog-buttons";

/** Shows a view in the middle of the screen. Resolves with what the view passes to the navigator's `pop`. */
export function showDialog<T = unknown>(view: ReactElement, options: DialogOptions = {}): Promise<T | undefined> {
  // `T` is the caller's word for what will be popped; nothing here checks it.
  return KIVNavigator.showDialog<T>(view, options);
}

export interface DialogShowOptions {
  dialogMaskBg?: DialogOptions["dialogMaskBg"];
  /**
   * Replaces the builder's `contentPadding` for this call; the two separate paddings below still
   * win over it.
   */
  contentPadding?: StyleProp;
  /**
   * Has no effect without a title, as the body then starts at the top.
   */
  titleToContentSpace?: number | undefined;
  titleLineHeight?: number | undefined;
}

/** A dialog of title, body and buttons. A long body scrolls between title and buttons. */
export class DialogBuilder {
  /**
   * An empty text leaves the button out, here and for `negative`. If one remains, it fills the
   * bar.
   */
  positive = "";
  negative = "";
  /**
   * When empty, no title is drawn and a body given as a string takes a different text style.
   */
  title = "";
  /**
   * A string is drawn in the dialog's text style, anything else as it is. An empty string gives no
   * body at all.
   */
  content?: ReactNode;
  /** replaces the two standard buttons */
  button?: DialogButtonBuilder | undefined;
  /**
   * The two heights limit the scrolling part, not the whole dialog.
   */
  contentMinHeight?: number | undefined;
  contentMaxHeight?: number | undefined;
  contentPadding: StyleProp = Sizes.paddingLTRB(Sizes.dp24, Sizes.dp28, Sizes.dp24, Sizes.dp24);
  /**
   * Sets left and right together and overrides those sides of `contentPadding`; the vertical one
   * does the same for top and bottom.
   */
  contentHorizontalPadding?: number | undefined;
  contentVerticalPadding?: number | undefined;
  negativeTextStyle: TextStyle = TextStyles.t16NT6;
  positiveTextStyle?: TextStyle | undefined;
  /**
   * Clips the square corners of the button bar to the round ones of the box.
   */
  containerOverflowStyle?: Style["overflow"] = "hidden";
  /** Called for taps on the two buttons. The dialog then stays open until this function closes it. */
  onClick?: ((index: DialogIndex) => void) | undefined;
  routerName?: string | undefined;
  /**
   * Aligns the title and a body given as a string; centred when absent.
   */
  alignment?: Style["textAlign"];
  /** space kept free above and below the dialog */
  marginVertical = Sizes.dp40;
  /**
   * False leaves out the whole bar, even when `button` is set. The view must then be closed in
   * some other way.
   */
  isShowBtn = true;

  /**
   * The box is built here, once, so fields changed after this call don't alter the open dialog.
   */
  show<T = DialogIndex>(options: DialogShowOptions = {}): Promise<T | undefined> {
    const { dialogMaskBg } = options;
    return showDialog<T>(this.buildBox(options), { dialogMaskBg, routeName: this.routerName || undefined });
  }

  /** The dialog without showing it, for a view that changes it while it is open. */
  buildBox(options: DialogShowOptions = {}): ReactElement {
    return (
      <View
        accessibilityLabel={AccessibilityLabelType.DIALOG}
        style={{
          flexShrink: 1,
          alignSelf: "center",
          width: pxToDp(295),
          marginVertical: this.marginVertical,
          borderRadius: Sizes.dp12,
          backgroundColor: Colors.white,
          overflow: this.containerOverflowStyle,
          ...createShadowStyle({
            shadowColor: "#0F1A2038",
            shadowOffset: { x: 0, y: 8 },
            shadowRadius: 40,
          }),
        }}
      >
        {this.buildBody(options)}
        {this.isShowBtn && (this.button ?? this.defaultButtons()).buildBar()}
      </View>
    );
  }

  /**
   * The paddings are spread from general to specific, so the later ones win. `flexShrink` here and
   * on the box lets a long body give up height, so that it scrolls instead of pushing the buttons
   * off the screen.
   */
  private buildBody(options: DialogShowOptions): ReactNode {
    const { contentHorizontalPadding: horizontal, contentVerticalPadding: vertical } = this;
    const textAlign = this.alignment ?? "center";
    return (
      <View
        style={{
          flexShrink: 1,
          ...flattenStyles(options.contentPadding ?? this.contentPadding),
          ...(horizontal !== undefined && { paddingLeft: horizontal, paddingRight: horizontal }),
          ...(vertical !== undefined && { paddingTop: vertical, paddingBottom: vertical }),
        }}
      >
        {this.title !== "" && (
          <KivText style={[TextStyles.t18MT1, { textAlign, lineHeight: options.titleLineHeight ?? Sizes.dp24 }]}>
            {this.title}
          </KivText>
        )}
        {!!this.content && (
          <KivScrollView
            style={{
              minHeight: this.contentMinHeight,
              maxHeight: this.contentMaxHeight,
              marginTop: this.title === "" ? 0 : (options.titleToContentSpace ?? Sizes.dp8),
            }}
          >
            {typeof this.content === "string" ? (
              <KivText style={[this.title === "" ? TextStyles.t16NT1 : TextStyles.t16NT2, { textAlign }]}>
                {this.content}
              </KivText>
            ) : (
              this.content
            )}
          </KivScrollView>
        )}
      </View>
    );
  }

  private defaultButtons(): DialogButtonBuilder {
    // Taken out now, so the buttons keep the function that was set when the box was built.
    const { onClick } = this;
    const buttons = new DialogButtonBuilder();
    const append = (text: string, id: DialogIndex, textStyle: TextStyle | undefined) => {
      // Without a caller's function `onClick` stays undefined, and the button then closes the
      // dialog with its `id`. Wrapping it regardless would leave a dialog that no button closes.
      if (text) buttons.appendButton({ text, id, textStyle, onClick: onClick && (() => onClick(id)) });
    };
    // The order of these calls is the order on the screen: negative left, positive right.
    append(this.negative, DialogIndex.negative, this.negativeTextStyle);
    append(this.positive, DialogIndex.positive, this.positiveTextStyle);
    return buttons;
  }
}
