import { host, View } from "@host";
import type { ReactNode } from "react";
import { KivBasePanel } from "@/base-ui/panel/kiv-base-panel";
import { KivCardHeader } from "@/base-ui/panel/kiv-card-header";
import { pxToDp } from "@/base-ui/utils/ui-utils";
import { IconFontView } from "@/base-ui/views/icon-font";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { Colors } from "@/theme/colors";
import type { IconName } from "@/theme/icon-glyphs";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";

/** Whether there is room for more columns, as on tablets. */
export const isWideScreen = (): boolean => host.window.width >= pxToDp(500);

interface SheetCardProps {
  title?: string | undefined;
  caption?: string | undefined;
  /** icons at the right end of the title row */
  tools?: ReactNode;
  children?: ReactNode;
}

/** A section of a sheet, as a card. */
export const SheetCard = ({ title, caption, tools, children }: SheetCardProps): ReactNode => (
  <KivBasePanel
    panelStyle={{ marginHorizontal: Sizes.dp8, marginTop: Sizes.dp8 }}
    contentStyle={{ paddingHorizontal: Sizes.dp12 }}
  >
    {title !== undefined && (
      <KivCardHeader title={title} caption={caption}>
        {tools}
      </KivCardHeader>
    )}
    {children}
  </KivBasePanel>
);

interface SheetCardRowProps {
  isFirst: boolean;
  isLast: boolean;
  children: ReactNode;
}

/** A section that may have thousands of rows is drawn row by row, by a list. */
export function SheetCardRow({ isFirst, isLast, children }: SheetCardRowProps): ReactNode {
  const [top, bottom] = [isFirst ? Sizes.dp6 : 0, isLast ? Sizes.dp6 : 0];
  return (
    <View
      style={{
        marginHorizontal: Sizes.dp8,
        marginTop: isFirst ? Sizes.dp8 : 0,
        paddingHorizontal: Sizes.dp12,
        borderTopLeftRadius: top,
        borderTopRightRadius: top,
        borderBottomLeftRadius: bottom,
        borderBottomRightRadius: bottom,
        backgroundColor: Colors.white,
      }}
    >
      {children}
    </View>
  );
}

/** Icons at the right end of a title row. Their tap areas reach to the card's edge. */
export const CardTools = ({ children }: { children: ReactNode }): ReactNode => (
  <View style={{ ...KIVStyles.rowAlignCenter, marginRight: -Sizes.dp12 }}>{children}</View>
);

interface CardToolProps {
  icon: IconName;
  /** the icon's purpose, for tests and screen readers */
  label: string;
  onClick: () => void;
}

export const CardTool = ({ icon, label, onClick }: CardToolProps): ReactNode => (
  <KivView
    airTestKey={label}
    style={{ ...KIVStyles.centerChild, width: Sizes.dp44, height: Sizes.dp40 }}
    onClick={onClick}
  >
    <IconFontView name={icon} size={Sizes.dp20} color={Colors.mainColor} />
  </KivView>
);

/** A button that adds something to a card. Several of them share a row. */
export const AddButton = ({ text, onClick }: { text: string; onClick: () => void }): ReactNode => (
  <KivView style={{ ...KIVStyles.rowAlignCenter, flex: 1, height: Sizes.dp48, gap: Sizes.dp4 }} onClick={onClick}>
    <IconFontView name="add" size={Sizes.dp16} color={Colors.mainColor} />
    <KivText style={TextStyles.t16NM}>{text}</KivText>
  </KivView>
);
