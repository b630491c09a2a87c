/*
 * Draws radio buttons, alone or as a group, and a check box without a label. The radio parts keep
 * no state: a tap goes from RadioBox to the owner through onChanged, and the mark moves once the
 * owner passes a new check or picked. KivChoose just draws the mark, RadioBox decides whether a
 * tap counts, and RadioButtonGroup translates between boxes and labels.
 */
import { type StyleProp, View } from "@host";
import type { ReactNode } from "react";
import { Colors } from "@/theme/colors";
import { flattenStyles, KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { KivCheckbox, type KivCheckboxProps } from "../buttons/kiv-checkbox";
import { TouchArea } from "../buttons/touch-area";
import { IconFontView } from "../views/icon-font";
import { KivText } from "../views/kiv-text";
import { KivView } from "../views/kiv-view";

/** A whole number of pixels, or the mark wouldn't be round. */
const defaultSize = Math.round(Sizes.dp16);

export interface KivChooseProps {
  selected?: boolean | undefined;
  /**
   * Width and height of the mark. The empty ring uses half of it as its radius, so a size of 16
   * gives a radius of 8 and a full circle.
   */
  size?: number | undefined;
  borderWidth?: number | undefined;
  color?: string | undefined;
  borderColor?: string | undefined;
  backgroundColor?: string | undefined;
}

/** The round mark of a radio button. It takes no taps itself. */
export function KivChoose(props: KivChooseProps): ReactNode {
  const { selected, size = defaultSize, borderWidth = Sizes.dp1, color = Colors.mainColor } = props;
  // The chosen mark is an icon, so borderWidth, borderColor and backgroundColor have no effect on
  // it; they shape the empty ring below.
  if (selected) return <IconFontView name="Chosen" size={size} color={color} />;
  const { borderColor = Colors.P1, backgroundColor } = props;
  return (
    <View style={{ width: size, height: size, borderRadius: size / 2, borderWidth, borderColor, backgroundColor }} />
  );
}

export interface RadioBoxProps {
  check?: boolean | undefined;
  /** false: taps don't change it */
  enable?: boolean | undefined;
  size?: number | undefined;
  text?: string | undefined;
  textStyle?: StyleProp;
  style?: StyleProp;
  /** Whether a tap on the chosen box clears it. */
  shouldInverseCheck?: boolean | undefined;
  onChanged?: ((checked: boolean) => void) | undefined;
}

/** A radio button with its label. The owner holds the choice. */
export function RadioBox(props: RadioBoxProps): ReactNode {
  const { check = false, enable = true, size = defaultSize, text, shouldInverseCheck, onChanged } = props;
  // When this is false, the box gets no onClick at all. An unchecked enabled box reports true. A
  // checked one stays silent, unless shouldInverseCheck is set, and then it reports false.
  const changes = enable && (!check || shouldInverseCheck);
  return (
    <KivView
      style={{ ...KIVStyles.rowAlignCenter, ...flattenStyles(props.style) }}
      onClick={changes ? () => onChanged?.(!check) : undefined}
    >
      <KivChoose
        selected={check}
        size={size}
        color={enable ? Colors.mainColor : Colors.bdColor}
        backgroundColor={enable ? undefined : Colors.whiteSmoke}
      />
      {text !== undefined && (
        <KivText style={[TextStyles.t16NT1, { marginLeft: Sizes.dp8, flexShrink: 1 }, props.textStyle]}>{text}</KivText>
      )}
      {enable && <TouchArea width={text ? Sizes.dp44 : size} height={size} />}
    </KivView>
  );
}

export interface RadioButtonGroupProps {
  /**
   * The labels are also the React keys and are compared with picked, so they must be unique: two
   * equal ones would both be shown as chosen.
   */
  labels: string[];
  /** the label of the chosen option */
  picked?: string | undefined;
  enable?: boolean | undefined;
  marginBetweenItem?: number | undefined;
  style?: StyleProp;
  /**
   * Gets the label instead of the boolean from RadioBox. That boolean is true each time, because
   * the group doesn't set shouldInverseCheck and so the picked box takes no taps.
   */
  onChanged?: ((label: string) => void) | undefined;
}

/** Radio buttons side by side. */
export function RadioButtonGroup(props: RadioButtonGroupProps): ReactNode {
  const { labels, picked, enable, marginBetweenItem = Sizes.dp24, style, onChanged } = props;
  return (
    <View
      style={{ ...KIVStyles.rowAlignCenter, flexWrap: "wrap", columnGap: marginBetweenItem, ...flattenStyles(style) }}
    >
      {labels.map((label) => (
        <RadioBox
          key={label}
          text={label}
          check={label === picked}
          enable={enable}
          onChanged={() => onChanged?.(label)}
        />
      ))}
    </View>
  );
}

/** A check box without a label. */
export const TickSelectedBox = ({ size = defaultSize, ...rest }: Omit<KivCheckboxProps, "text" | "textStyle">) => (
  <KivCheckbox {...rest} size={size} />
);
