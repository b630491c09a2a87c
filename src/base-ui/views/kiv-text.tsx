/*
 * Wraps the host's text so that taps pass the same gate as those on `KivView`. `KivText` hands its
 * other props on to the host, and `KivMoreText` inherits the gated handler but draws its own row
 * of text and toggle.
 */
import { type HostNode, Text, type TextProps, View } from "@host";
import { Component, createRef, type ReactNode } from "react";
import { Colors } from "@/theme/colors";
import { flattenStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { IconFontView } from "./icon-font";
import { acceptsClick, KivView } from "./kiv-view";

export type KivTextProps = Omit<TextProps, "ref">;

export class KivText<P extends KivTextProps = KivTextProps> extends Component<P> {
  private readonly node = createRef<HostNode>();

  get hostNode(): HostNode | null {
    // Null until the text is mounted.
    return this.node.current;
  }

  /**
   * The gate is shared, so a tap here soon after one on another view is refused too. The handler
   * is read from the props at the time of the tap, so the latest one is called.
   */
  protected readonly _onClick: TextProps["onClick"] = (event) => {
    if (acceptsClick()) this.props.onClick?.(event);
  };

  override render(): ReactNode {
    // Without `onClick` the host gets no handler, and a tap on plain text doesn't restart the
    // gate's waiting time by itself.
    const { onClick, style, ...rest } = this.props;
    return (
      <Text
        {...rest}
        ref={this.node}
        style={Array.isArray(style) ? flattenStyles(style) : style}
        onClick={onClick ? this._onClick : undefined}
      />
    );
  }
}

/** A text that shows its first lines, and the rest after a tap. */
export class KivMoreText extends KivText {
  /**
   * A plain field, not React state, so whoever changes it must also call `forceUpdate`.
   */
  showMore = false;

  private readonly toggle = () => {
    this.showMore = !this.showMore;
    this.forceUpdate();
  };

  /**
   * The text may shrink, which leaves room for the toggle beside it. The toggle is a `KivView`, so
   * the second tap of a quick double tap is refused and doesn't fold the text again. Tapping the
   * text itself calls `onClick` and doesn't unfold it.
   */
  override render(): ReactNode {
    const { onClick, numberOfLines = 1, style, children } = this.props;
    return (
      <View style={{ flexDirection: "row" }}>
        <Text
          style={[{ flexShrink: 1 }, style]}
          numberOfLines={this.showMore ? undefined : numberOfLines}
          onClick={onClick ? this._onClick : undefined}
        >
          {children}
        </Text>
        <KivView style={{ flexDirection: "row", alignItems: "center", marginLeft: Sizes.dp4 }} onClick={this.toggle}>
          <IconFontView name="Dropdown_Triangle" size={Sizes.dp14} color={Colors.T6} />
          <Text style={TextStyles.t12NT6}>{this.showMore ? "收起" : "更多"}</Text>
        </KivView>
      </View>
    );
  }
}
