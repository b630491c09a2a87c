/*
 * Draws a tappable text that ends any typing and then runs the given action.
 */
import type { ReactNode } from "react";
import { focusedInput } from "@/base-ui/text-input/focused-input";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";

interface Props {
  name: string;
  color?: string;
  onClick: () => void;
}

/** An action for a line, below its fields. A tap also ends the typing. */
export const LineAction = ({ name, color = Colors.mainColor, onClick }: Props): ReactNode => (
  <KivView
    style={{ ...KIVStyles.centerChild, height: Sizes.dp44 }}
    onClick={() => {
      // The blur comes before the action, so that it can't take away a focus that the action asks
      // for.
      focusedInput.current?.blur();
      onClick();
    }}
  >
    <KivText style={TextStyles.t14NM.copyWith({ color })}>{name}</KivText>
  </KivView>
);
