/*
 * Renders one fixed label in one text style, without props or state.
 */
import type { ReactNode } from "react";
import { KivText } from "@/base-ui/views/kiv-text";
import { TextStyles } from "@/theme/text-styles";

export function AccordionList(): ReactNode {
  return <KivText style={TextStyles.t16NT1}>按钮</KivText>;
}
