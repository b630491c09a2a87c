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

/** The triangle is a box without size, of whose four borders only this one has a colour. */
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
            // the coloured border lies outside the arrow's place here, so move it back
            ...(direction === ArrowViewDirection.Left && { transform: [{ translateX: -size }] }),
            ...(direction === ArrowViewDirection.Top && { transform: [{ translateY: -size }] }),
          }}
        />
      </View>
    );
  }
}

export interface RichArrowViewProps {
  /** in degrees; at 0 the tip points up */
  rotate?: number | undefined;
  /** the triangle's width; it is half as high */
  size?: number | undefined;
  backgroundColor?: string | undefined;
  borderColor?: string | undefined;
  borderSize?: number | undefined;
}

/** The arrow of a bubble. Its outline is open on the side where it meets the bubble. */
export class RichArrowView extends BaseComponent<RichArrowViewProps> {
  override render(): ReactNode {
    const { rotate = 0, size = Sizes.dp20, borderSize = 0 } = this.props;
    const { backgroundColor = Colors.white, borderColor = Colors.P3 } = this.props;
    const height = size / 2;
    // the edges run at 45 degrees, so a level cut through their border is wider than the border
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
