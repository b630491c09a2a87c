import { type Style, SvgView, View } from "@host";
import type { ReactNode } from "react";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { pxToDp } from "../../utils/ui-utils";
import { KivText } from "../../views/kiv-text";
import { deciduousOffset, KivToothUtils, positionOf, ToothQuadrant, toothPlaces } from "./tooth-numbers";

export interface Point {
  x: number;
  y: number;
}

/** in design pixels */
const width = 343;
const height = 312;

/**
 * The teeth of the upper right quadrant by position: distances from the middle of the chart (right, above), and the
 * angle in degrees by which the tooth is turned outwards.
 */
const quarter: readonly [right: number, above: number, turn: number][] = [
  [15, 137, 0],
  [45, 136, 5],
  [74, 131, 13],
  [102, 121, 28],
  [126, 103, 48],
  [142, 78, 68],
  [150, 49, 82],
  [152, 19, 89],
];

/** The outlines of the crowns seen from above, 28 wide. The side towards the lips is at the top. */
const incisor = "M-11-15Q0-19 11-15Q15-13 14-7L10 10Q8 17 0 17Q-8 17-10 10L-14-7Q-15-13-11-15Z";
const canine = "M0-18Q5-18 11-11Q15-6 13 0L10 10Q8 17 0 17Q-8 17-10 10L-13 0Q-15-6-11-11Q-5-18 0-18Z";
const premolar = "M0-17C9-17 13-12 13-4C13 7 8 16 0 16C-8 16-13 7-13-4C-13-12-9-17 0-17Z";
const molar =
  "M-7-17C-4-17-2-16 0-16C2-16 4-17 7-17C12-17 14-14 14-9C14-5 13-3 13 0C13 3 13 5 13 8C13 13 10 16 6 16C3 16 2 15 0 15C-2 15-3 16-6 16C-10 16-13 13-13 8C-13 5-13 3-13 0C-13-3-14-5-14-9C-14-14-12-17-7-17Z";
const crowns = [incisor, incisor, canine, premolar, premolar, molar, molar, molar];

const teeth = toothPlaces.map((place) => {
  const quadrant = Math.floor(place / 10);
  const index = positionOf(place) - 1;
  const [right, above, turn] = quarter[index]!;
  const isLeft = quadrant === ToothQuadrant.TOP_LEFT || quadrant === ToothQuadrant.BOTTOM_LEFT;
  const isTop = quadrant === ToothQuadrant.TOP_LEFT || quadrant === ToothQuadrant.TOP_RIGHT;
  const [x, y] = [width / 2 + (isLeft ? -right : right), height / 2 + (isTop ? -above : above)];
  const transform = `translate(${x} ${y}) scale(${isLeft ? -1 : 1} ${isTop ? 1 : -1}) rotate(${turn})`;
  return { place, x, y, crown: { d: crowns[index]!, transform } };
});

/** The middle of each tooth on the chart. */
export const toothCentres: ReadonlyMap<number, Point> = new Map(
  teeth.map(({ place, x, y }) => [place, { x: pxToDp(x), y: pxToDp(y) }]),
);

export interface ToothChartProps {
  selected: ReadonlySet<number>;
  /** Whether deciduous teeth are shown. They take the places of the permanent ones that follow them. */
  deciduous: boolean;
  isEnabled(place: number): boolean;
  /** drawn over the chart */
  children?: ReactNode;
}

/** The chart of upper and lower teeth, as seen when looking into the mouth. */
export function ToothChart({ selected, deciduous, isEnabled, children }: ToothChartProps): ReactNode {
  const fillOf = (place: number) => {
    if (selected.has(place)) return Colors.mainColor;
    return isEnabled(place) ? Colors.white : Colors.transparent;
  };
  return (
    <View style={{ alignSelf: "center", width: pxToDp(width), height: pxToDp(height) }}>
      <SvgView
        style={KIVStyles.absoluteFill}
        viewBox={`0 0 ${width} ${height}`}
        paths={[
          { d: `M${width / 2} 56V${height - 56}M56 ${height / 2}H${width - 56}`, stroke: Colors.P1, strokeWidth: 0.5 },
          ...teeth.map(({ place, crown }) => ({ ...crown, fill: fillOf(place), stroke: Colors.P1, strokeWidth: 0.5 })),
        ]}
      />
      {teeth.map(({ place, x, y }) => (
        <KivText
          key={place}
          accessibilityLabel={String(deciduous ? place + deciduousOffset : place)}
          style={{
            ...(selected.has(place) ? TextStyles.t14NW : TextStyles.t14NT1),
            ...(!isEnabled(place) && { color: Colors.P1 }),
            position: "absolute",
            left: pxToDp(x - 10),
            top: pxToDp(y - 10),
            width: Sizes.dp20,
            textAlign: "center",
          }}
        >
          {deciduous && isEnabled(place) ? KivToothUtils.numberTransChart(positionOf(place)) : positionOf(place)}
        </KivText>
      ))}
      <Side name="右" style={{ left: Sizes.dp56 }} />
      <Side name="左" style={{ right: Sizes.dp56 }} />
      {children}
    </View>
  );
}

/** the patient's left or right side */
const Side = ({ name, style }: { name: string; style: Style }): ReactNode => (
  <KivText style={{ ...TextStyles.t12NT3, ...style, position: "absolute", bottom: pxToDp(height / 2 + 2) }}>
    {name}
  </KivText>
);
