/*
 * Draws a pressable box with a line of text or any children. Touch events set the `pressed` state,
 * which `render` turns into a style laid over all others, and are then handed on to the caller's
 * own handlers. The tap itself is left to `KivView`, which gets `onClick` with the other props.
 */
import type { HostTouchEvent, Style } from "@host";
import type { ReactNode } from "react";
import { Colors } from "@/theme/colors";
import { createShadowStyle, flattenStyles, KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { type TextStyle, TextStyles } from "@/theme/text-styles";
import { BaseComponent } from "../base-component";
import { KivText } from "../views/kiv-text";
import { KivView, type KivViewProps } from "../views/kiv-view";

export interface KivButtonProps extends KivViewProps {
  /** when absent, the children are drawn */
  text?: string | undefined;
  /**
   * Applies to `text`; children bring their own style.
   */
  textStyle?: TextStyle | undefined;
  /** The background while the button is pressed. By default the button turns paler. */
  pressColor?: string | undefined;
  showShadow?: boolean | undefined;
}

/**
 * The base of the merge in `render`: the shadow, the caller's style and the pressed look can each
 * override it.
 */
const containerStyle: Style = { ...KIVStyles.centerChild, borderRadius: Sizes.dp3, padding: Sizes.dp10 };

/** the shadow that looks like the lower edge of a key */
const shadow = () =>
  createShadowStyle({ shadowColor: Colors.black, shadowOpacity: 0.22, shadowOffset: { x: 0, y: Sizes.dp1 } }, true);

export class KivButton extends BaseComponent<KivButtonProps, { pressed?: boolean }> {
  /**
   * Starts without `pressed`, which counts as not pressed.
   */
  override state: { pressed?: boolean } = {};

  /**
   * `render` puts this handler in place of the caller's, so it must pass the event on or the
   * caller would never hear of it. The same holds for the two below.
   */
  private readonly press = (event: HostTouchEvent): void => {
    this.setState({ pressed: true });
    this.props.onTouchDown?.(event);
  };
  private readonly release = (event: HostTouchEvent): void => {
    this.setState({ pressed: false });
    this.props.onTouchEnd?.(event);
  };
  /**
   * A touch can end without `onTouchEnd`; without this the button would go on looking pressed.
   */
  private readonly cancel = (event: HostTouchEvent): void => {
    this.setState({ pressed: false });
    this.props.onTouchCancel?.(event);
  };

  override render(): ReactNode {
    const { text, textStyle = TextStyles.t16NM, pressColor, showShadow, style, children, ...rest } = this.props;
    // A button without `onClick` never looks pressed, though its touch handlers still run. Being
    // merged last, this style beats even a background from the caller.
    const pressed =
      this.state.pressed && rest.onClick && (pressColor ? { backgroundColor: pressColor } : { opacity: 0.6 });
    return (
      <KivView
        {...rest}
        onTouchDown={this.press}
        onTouchEnd={this.release}
        onTouchCancel={this.cancel}
        style={{ ...containerStyle, ...(showShadow && shadow()), ...flattenStyles(style), ...pressed }}
      >
        {text === undefined ? (
          children
        ) : (
          <KivText style={textStyle} numberOfLines={1}>
            {text}
          </KivText>
        )}
      </KivView>
    );
  }
}
