import { View } from "@host";
import { memo, type ReactNode } from "react";
import { KivChoose } from "@/base-ui/settings/radio-box";
import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import { pxToDp } from "@/base-ui/utils/ui-utils";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { StatusTag } from "@/base-ui/views/status-mark";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { MedicineTitle } from "@/views/medicine-title";

/** in whole pixels, because round marks look uneven otherwise */
const markSize = Math.round(Sizes.dp20);

/** The check mark of a line. It is grey if it can't be changed. */
export const ChargeCheckMark = ({ isChecked, isLocked }: { isChecked: boolean; isLocked: boolean }): ReactNode => (
  <KivChoose
    selected={isChecked}
    size={markSize}
    borderWidth={pxToDp(1.5)}
    color={isLocked ? Colors.bdColor : Colors.mainColor}
    backgroundColor={isLocked ? Colors.whiteSmoke : undefined}
  />
);

export interface ChargeMedicineListItemProps {
  name: string;
  /** 0.25g×24片 */
  spec?: string | undefined;
  /** 1盒 */
  amount: string;
  price: number;
  /** marks a line that differs from the others */
  tag?: string | undefined;
  tagColor?: string | undefined;
  /** below the name */
  note?: string | undefined;
  /** absent: there is nothing to choose */
  isChecked?: boolean | undefined;
  isLocked?: boolean | undefined;
  scrollName?: string | undefined;
  /** Must stay the same function for the same line, so that only changed lines are drawn again. */
  onClick?: (() => void) | undefined;
  /** If given, a tap on the amount or price calls it, so that they can be changed. */
  onEdit?: (() => void) | undefined;
}

/** A charged line: name, amount and price, each in a column of its own. */
export const ChargeMedicineListItem = memo(function ChargeMedicineListItem(
  props: ChargeMedicineListItemProps,
): ReactNode {
  const { name, spec, amount, price, tag, tagColor, note, isChecked, isLocked = false, scrollName } = props;
  const { onClick, onEdit } = props;
  const isLeftOut = isChecked === false;
  return (
    <KivView
      airTestKey={name}
      scrollName={scrollName}
      style={{ ...KIVStyles.rowAlignCenter, minHeight: Sizes.dp44, paddingVertical: Sizes.dp7, gap: Sizes.dp12 }}
      onClick={onClick}
    >
      {isChecked !== undefined && <ChargeCheckMark isChecked={isChecked} isLocked={isLocked} />}
      <View style={{ flex: 1 }}>
        <MedicineTitle name={name} spec={spec}>
          {tag ? <StatusTag text={tag} color={tagColor} /> : null}
        </MedicineTitle>
        {note ? <KivText style={TextStyles.t14NT3}>{note}</KivText> : null}
      </View>
      <KivView
        airTestKey={onEdit && `${name}的数量和价格`}
        style={{ ...KIVStyles.rowAlignCenter, alignSelf: "stretch", gap: Sizes.dp12 }}
        onClick={onEdit}
      >
        <KivText style={[TextStyles.t16NT2, { minWidth: pxToDp(32), textAlign: "right" }]}>{amount}</KivText>
        <KivText
          style={[
            isLeftOut ? TextStyles.t16NT3 : onEdit ? TextStyles.t16NM : TextStyles.t16NT1,
            { minWidth: pxToDp(56), textAlign: "right" },
          ]}
        >
          {KIVUtils.formatPrice(price)}
        </KivText>
      </KivView>
    </KivView>
  );
});
