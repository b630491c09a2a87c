/*
 * Draws a number between two step buttons and keeps no state of its own. A tap only reports -1 or
 * 1; the number changes once the owner has added that step and passed the new `value`.
 */
import { type StyleProp, View } from "@host";
import type { ReactNode } from "react";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { StepButton } from "../buttons/step-button";
import { KivText } from "../views/kiv-text";

export interface KivStepperProps {
  value: number;
  /** gets the step to add to the value */
  onChange?: ((step: number) => void) | undefined;
  /** style of the two buttons */
  iconStyle?: StyleProp;
}

/**
 * The minimum width of the number keeps the buttons in place when its digits change, as from 9 to
 * 10.
 */
export const KivStepper = ({ value, onChange, iconStyle }: KivStepperProps): ReactNode => (
  <View style={{ ...KIVStyles.rowAlignCenter, alignSelf: "flex-start" }}>
    <StepButton step={-1} style={iconStyle} onClick={() => onChange?.(-1)} />
    <KivText style={[TextStyles.t16NT1, { minWidth: Sizes.dp44, textAlign: "center" }]}>{value}</KivText>
    <StepButton step={1} style={iconStyle} onClick={() => onChange?.(1)} />
  </View>
);
