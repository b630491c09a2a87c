import { type StyleProp, SvgView, View } from "@host";
import { Component, type ReactNode } from "react";
import { Colors } from "@/theme/colors";
import { flattenStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { BaseComponent } from "../base-component";

/** where the triangle points */
export enum ArrowViewDirection {
  Top = 0,
  Bottom = 1,
  Left = 2,
  Right = 3,
}

/** A triangle is the one border with a colour. */
const colouredBorder = {
  [ArrowViewDirection.Top]: "borderBottomColor",
  [ArrowViewDirection.Bottom]: "borderTopColor",
  [ArrowViewDirection.Left]: "borderRightColor",
  [ArrowViewDirection.Right]: "borderLeftColor",
};

export interface ArrowViewProps {
  direction: ArrowViewDirection;
  color: string;
  size: number;
  style?: StyleProp;
}

export class ArrowView extends Component<ArrowViewProps> {
  override render(): ReactNode {
    const { direction, color, size, style } = this.props;
    return (
      <View style={{ width: size, height: size }}>
        <View
          style={{
            ...flattenStyles(style),
            width: 0,
            height: 0,
            borderWidth: size,
            borderColor: Colors.transparent,
            [colouredBorder[direction]]: color,
            // borders on the far side lie beyond the arrow's own place
            ...(direction === ArrowViewDirection.Left && { transform: [{ translateX: -size }] }),
            ...(direction === ArrowViewDirection.Top && { transform: [{ translateY: -size }] }),
          }}
        />
      </View>
    );
  }
}

export interface RichArrowViewProps {
  /** degrees; the tip is up at 0 */
  rotate?: number | undefined;
  /** the triangle's width; it is half as high */
  size?: number | undefined;
  backgroundColor?: string | undefined;
  borderColor?: string | undefined;
  borderSize?: number | undefined;
}

/** The arrow of a bubble: its outline leaves the side open that the bubble is on. */
export class RichArrowView extends BaseComponent<RichArrowViewProps> {
  override render(): ReactNode {
    const { rotate = 0, size = Sizes.dp20, borderSize = 0 } = this.props;
    const { backgroundColor = Colors.white, borderColor = Colors.P3 } = this.props;
    const height = size / 2;
    // the edges lie at 45 degrees, so that their border is wider where it is cut level
    const border = borderSize * Math.SQRT2;
    return (
      <SvgView
        style={{ width: size, height, transform: [{ rotate }] }}
        viewBox={`0 0 ${size} ${height}`}
        paths={[
          { d: `M0 ${height}L${height} 0L${size} ${height}Z`, fill: borderColor },
          { d: `M${border} ${height}L${height} ${border}L${size - border} ${height}Z`, fill: backgroundColor },
        ]}
      />
    );
  }
}
