/*
 * Builds the bars that sheets share: titles with a close mark, a bar with cancel and confirm, and
 * a bottom button. The helpers are static functions that return elements and hold no state.
 * Closing goes through closeSheet unless the caller passes a handler of its own, while confirm
 * handlers are simply called, so the caller must close the sheet and supply its answer.
 */
import { type StyleProp, View } from "@host";
import type { ReactNode } from "react";
import { Colors } from "@/theme/colors";
import { flattenStyles, KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { KivLoadingButton } from "../buttons/kiv-loading-button";
import { KIVNavigator } from "../navigator/kiv-navigator";
import { ToolBar, ToolBarButtonStyle1 } from "../tool-bar/tool-bar";
import { AssetImageView } from "../views/asset-image";
import { KivText } from "../views/kiv-text";
import { KivView } from "../views/kiv-view";

/**
 * Pops without a value, so whoever opened the sheet gets undefined. It takes no arguments, which
 * keeps anything a tap handler is called with from becoming the answer.
 */
const closeSheet = () => KIVNavigator.pop();

export const BottomSheetCloseButton = ({
  onTap,
  style,
}: {
  /**
   * Without it a tap does nothing; closing the sheet is not a default of this button.
   */
  onTap?: (() => void) | undefined;
  /** style of the mark itself */
  style?: StyleProp;
}): ReactNode => (
  <KivView
    airTestKey="关闭"
    style={{ paddingHorizontal: Sizes.dp14, paddingVertical: Sizes.dp12 }}
    onClick={() => onTap?.()}
  >
    <AssetImageView
      name="delete_circle_grey"
      ignoreTheme={false}
      style={{ width: Sizes.dp22, height: Sizes.dp22, ...flattenStyles(style) }}
    />
  </KivView>
);

/**
 * The side padding is equal, so the title stays centred, and it leaves room for the close mark,
 * which begins dp14 from the right edge and is dp22 wide. A title that isn't a string is drawn as
 * it is, without the text style or the limit to one line.
 */
function titleBar(title: ReactNode, closeButton: ReactNode, style?: StyleProp): ReactNode {
  return (
    <View
      style={{
        ...KIVStyles.centerChild,
        ...KIVStyles.bottomLine,
        height: Sizes.dp52,
        paddingHorizontal: Sizes.dp48,
        backgroundColor: Colors.white,
        ...flattenStyles(style),
      }}
    >
      {typeof title === "string" ? (
        <KivText style={TextStyles.t18MT1} numberOfLines={1}>
          {title}
        </KivText>
      ) : (
        title
      )}
      {closeButton}
    </View>
  );
}

/**
 * Positioned absolutely, so that the button takes no part in the layout and doesn't push the title
 * off centre.
 */
function closeButtonAt(top: number, onTap: () => void, style?: StyleProp): ReactNode {
  return (
    <View style={{ position: "absolute", right: 0, top }}>
      <BottomSheetCloseButton onTap={onTap} style={style} />
    </View>
  );
}

/** The title bar and the confirm bar that most bottom sheets have. */
export class BottomSheetHelper {
  /** `onClick` handles taps on the close mark; by default they close the sheet. */
  static createTitleBar(
    title?: ReactNode,
    showTopRadius = false,
    onClick: () => void = closeSheet,
    style?: StyleProp,
    topDistance = Sizes.dp2,
  ): ReactNode {
    // `style` goes to the close mark and not to the bar; of the bar itself, callers can change
    // just the rounded top.
    return titleBar(title, closeButtonAt(topDistance, onClick, style), showTopRadius && KIVStyles.dialogBaseTopRadius);
  }

  /**
   * The zero border width removes the line because titleBar spreads this style after
   * KIVStyles.bottomLine.
   */
  static createTitle(title: string, showTitleBottomLine = true, showCloseButton = false): ReactNode {
    return titleBar(
      title,
      showCloseButton && closeButtonAt(Sizes.dp2, closeSheet),
      !showTitleBottomLine && { borderBottomWidth: 0 },
    );
  }

  static kivTitleBar({ title, showCloseButton }: { title: string; showCloseButton?: boolean | undefined }): ReactNode {
    return BottomSheetHelper.createTitle(title, true, showCloseButton);
  }

  /** The bar with cancel and confirm at the top of a sheet. `color` can grey out the confirm button. */
  static createDefaultHandleBar({
    onClick,
    onCancel = closeSheet,
    color = Colors.mainColor,
  }: {
    /**
     * Doesn't close the sheet by itself, unlike the default of onCancel.
     */
    onClick: () => void;
    onCancel?: (() => void) | undefined;
    /**
     * Changes the look only: a greyed confirm button still calls onClick, so the handler has to
     * check whether confirming is allowed.
     */
    color?: string | undefined;
  }): ReactNode {
    const action = (text: string, textColor: string, onTap: () => void) => (
      <KivView style={{ padding: Sizes.dp16 }} onClick={onTap}>
        <KivText style={TextStyles.t16NM.copyWith({ color: textColor })}>{text}</KivText>
      </KivView>
    );
    return (
      <View style={{ ...KIVStyles.rowAlignCenterSpaceBetween, ...KIVStyles.bottomLine, height: Sizes.dp52 }}>
        {action("取消", Colors.T6, onCancel)}
        {action("确定", color, onClick)}
      </View>
    );
  }

  static createBottomBar({
    text = "确定",
    onClick,
    hideWhenKeyboardShow,
  }: {
    text?: string | undefined;
    /**
     * If it is missing, the button is still shown but a tap has no effect.
     */
    onClick?: (() => void) | undefined;
    hideWhenKeyboardShow?: boolean | undefined;
  }): ReactNode {
    return (
      <ToolBar hideWhenKeyboardShow={hideWhenKeyboardShow}>
        <ToolBarButtonStyle1 text={text} onClick={() => onClick?.()} />
      </ToolBar>
    );
  }
}

/** The title bar of a sheet that opens from the top of the screen. */
export class TopSheetHelper {
  /**
   * The close mark is the first child, so it sits at the left and closes the sheet without an
   * answer. `callback` runs for the button at the right and must close the sheet itself.
   */
  static createTitleBar(title: string, callback: () => void): ReactNode {
    return (
      <View
        style={{
          ...KIVStyles.rowAlignCenterSpaceBetween,
          ...KIVStyles.bottomLine,
          height: Sizes.dp44,
          backgroundColor: Colors.white,
        }}
      >
        <BottomSheetCloseButton onTap={closeSheet} />
        <KivText style={TextStyles.t18NB}>{title}</KivText>
        <KivLoadingButton
          style={{ height: Sizes.dp26, paddingHorizontal: Sizes.dp10, marginRight: Sizes.dp10 }}
          onClick={callback}
        >
          <KivText style={TextStyles.t14NW}>完成</KivText>
        </KivLoadingButton>
      </View>
    );
  }
}
