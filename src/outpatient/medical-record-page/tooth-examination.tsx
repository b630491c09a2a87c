/*
 * Draws the tooth numbers of one quadrant with two borders that form its corner of the cross. The
 * position decides both the borders and the direction in which the numbers run.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { KivText } from "@/base-ui/views/kiv-text";
import { type OralExaminationItem, PositionsStrObj } from "@/data/medical-record/record-parts";
import { Colors } from "@/theme/colors";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";

type PositionGroup = NonNullable<OralExaminationItem["positions"]>[number];

/** Teeth of one quadrant as dentists write them: in the corner of a cross, counted from its middle. */
export function ToothExamination({ position, dataNo = [] }: PositionGroup): ReactNode {
  // If neither flag is set, the numbers are drawn as bottom right, which also goes for an unknown
  // position.
  const isLeft = position === PositionsStrObj.topLeft || position === PositionsStrObj.bottomLeft;
  const isTop = position === PositionsStrObj.topLeft || position === PositionsStrObj.topRight;
  // Numbers grow away from the middle: 1, 3, 2 read "321" on the left and "123" on the right.
  // `toSorted` leaves the caller's array alone.
  const places = dataNo.toSorted((one, other) => (isLeft ? other - one : one - other));
  return (
    <View
      style={{
        alignSelf: "center",
        marginRight: Sizes.dp4,
        paddingHorizontal: Sizes.dp3,
        borderColor: Colors.T2,
        [isLeft ? "borderRightWidth" : "borderLeftWidth"]: Sizes.dp1,
        [isTop ? "borderBottomWidth" : "borderTopWidth"]: Sizes.dp1,
      }}
    >
      <KivText style={TextStyles.t14NT1}>{places.join("")}</KivText>
    </View>
  );
}
