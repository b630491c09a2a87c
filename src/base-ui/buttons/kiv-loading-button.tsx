/*
 * Wraps `KivButton` for actions that take time. While `loading` is set, a cover with a spinner
 * lies over the children and taps are taken but not reported. The merged style serves both the
 * button and the cover, so that the two match.
 */
import { type HostTouchEvent, type Style, type StyleProp, View } from "@host";
import { Component, type ReactNode } from "react";
import { Colors } from "@/theme/colors";
import { flattenStyles, KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { FontSizes } from "@/theme/text-styles";
import { LoadingView } from "../views/loading-view";
import { KivButton } from "./kiv-button";

export interface KivLoadingButtonProps {
  /** true: taps do nothing, and a spinner covers the children */
  loading?: boolean | undefined;
  /**
   * Merged over the defaults. `height` must be a number, because the spinner's size is computed
   * from it.
   */
  style?: StyleProp;
  onClick?: ((event: HostTouchEvent) => void) | undefined;
  children?: ReactNode;
}

const loadingButtonContainer = (): Style => ({
  ...KIVStyles.centerChild,
  color: Colors.white,
  height: Sizes.dp32,
  borderRadius: Sizes.dp4,
  padding: 0,
  paddingHorizontal: Sizes.dp3,
  fontSize: FontSizes.size18,
  backgroundColor: Colors.mainColor,
});

/** A button whose action takes time. */
export class KivLoadingButton extends Component<KivLoadingButtonProps> {
  // a busy button must still take the tap, or the row around it would get it
  private readonly _onClick = (event: HostTouchEvent): void => {
    // Reads the props at the moment of the tap, so a button that has just become busy already
    // holds it back.
    if (!this.props.loading) this.props.onClick?.(event);
  };

  override render(): ReactNode {
    const { loading, children } = this.props;
    const style = { ...loadingButtonContainer(), ...flattenStyles(this.props.style) };
    // The cover needs the button's own background and corners to hide the children without showing
    // an edge. They stay drawn beneath it, so the button keeps its width while busy. The spinner
    // is 10 smaller than the height: 32 gives 22.
    const { backgroundColor, borderRadius, color } = style;
    return (
      <KivButton
        style={style}
        pressColor={backgroundColor === Colors.mainColor ? Colors.mainColorPress : undefined}
        onClick={this._onClick}
      >
        {children}
        {loading && (
          <View style={[KIVStyles.absoluteFill, KIVStyles.centerChild, { backgroundColor, borderRadius }]}>
            <LoadingView size={Number(style.height) - 10} color={String(color)} />
          </View>
        )}
      </KivButton>
    );
  }
}
