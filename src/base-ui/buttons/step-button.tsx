/*
 * Draws one square `KivButton` with a plus or minus icon and leaves the counting to the caller.
 * `continuousClick` lets quick taps count one by one, which a stepper needs.
 */
import type { StyleProp } from "@host";
import type { ReactNode } from "react";
import { Colors } from "@/theme/colors";
import { flattenStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { IconFontView } from "../views/icon-font";
import { KivButton } from "./kiv-button";

/** The plus or minus button of a stepper. Without `onClick` the limit is reached. */
export function StepButton({
  step,
  onClick,
  style,
}: {
  /**
   * Picks the icon and the spoken label; it isn't passed to `onClick`.
   */
  step: 1 | -1;
  /**
   * When absent, the icon turns gray and `KivButton` shows no pressed look.
   */
  onClick?: (() => void) | undefined;
  style?: StyleProp;
}): ReactNode {
  return (
    <KivButton
      accessibilityLabel={step > 0 ? "增加" : "减少"}
      continuousClick
      pressColor={Colors.buttonPressed}
      style={{
        width: Sizes.dp36,
        height: Sizes.dp36,
        padding: 0,
        borderRadius: Sizes.dp4,
        backgroundColor: Colors.whiteSmoke,
        ...flattenStyles(style),
      }}
      onClick={onClick}
    >
      <IconFontView
        name={step > 0 ? "add" : "Minus"}
        size={Sizes.dp16}
        color={onClick ? Colors.mainColor : Colors.P1}
      />
    </KivButton>
  );
}
