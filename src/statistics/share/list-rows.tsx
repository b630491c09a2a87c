/*
 * Draws the one-line rows for people, roles and modules. The name takes the free width and is cut
 * to one line, followed by the mobile number and whatever child the caller puts at the end; the
 * choice row reuses this layout with a selection mark as the child.
 */
import type { ReactNode } from "react";
import { KivChoose } from "@/base-ui/settings/radio-box";
import { StringUtils } from "@/base-ui/utils/string-utils";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";

interface NameRowProps {
  name: string | undefined;
  /** shown without its middle */
  mobile?: string | undefined;
  onClick?: (() => void) | undefined;
  /** at the right end */
  children: ReactNode;
}

/** An employee, a role or a module. */
export const NameRow = ({ name = "", mobile, onClick, children }: NameRowProps): ReactNode => (
  <KivView
    style={{
      ...KIVStyles.rowAlignCenter,
      ...KIVStyles.bottomLine,
      gap: Sizes.dp12,
      height: Sizes.listItemHeight,
      marginLeft: Sizes.listHorizontalMargin,
      paddingRight: Sizes.listHorizontalMargin,
    }}
    onClick={onClick}
  >
    <KivText style={[TextStyles.t16NT1, { flex: 1 }]} numberOfLines={1}>
      {name}
    </KivText>
    <KivText style={TextStyles.t14NT3}>{StringUtils.hidePhone(mobile)}</KivText>
    {children}
  </KivView>
);

/**
 * Callers can't pass children, because the mark takes that place. The tap handler goes to the
 * whole row; the mark only shows the selected value it is given.
 */
export const ChoiceRow = ({ selected, ...row }: Omit<NameRowProps, "children"> & { selected: boolean }): ReactNode => (
  <NameRow {...row}>
    <KivChoose selected={selected} size={Math.round(Sizes.dp20)} />
  </NameRow>
);
