import type { ReactNode } from "react";
import { Colors } from "@/theme/colors";
import type { IconName } from "@/theme/icon-glyphs";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { KivPopMenu, type MenuItem } from "../menu/pop-menu";
import { IconFontView } from "../views/icon-font";
import { KivView } from "../views/kiv-view";

interface AppBarIconProps {
  name: IconName;
  /** for screen readers */
  label: string;
  onClick: () => void;
}

export const AppBarIcon = ({ name, label, onClick }: AppBarIconProps): ReactNode => (
  <KivView
    airTestKey={label}
    style={{ ...KIVStyles.centerChild, width: Sizes.dp44, height: Sizes.dp44 }}
    onClick={onClick}
  >
    <IconFontView name={name} size={Sizes.dp24} color={Colors.black} />
  </KivView>
);

interface AppBarMenuProps<Value> {
  items: MenuItem<Value>[];
  onChoose: (value: Value) => void;
}

/** The page's further actions, in a menu behind the last icon of its app bar. */
export function AppBarMenu<Value>({ items, onChoose }: AppBarMenuProps<Value>): ReactNode {
  if (items.length === 0) return null;
  const open = async () => {
    const chosen = await KivPopMenu.show(items, { x: Sizes.dp8, y: Sizes.dp44 }, { x: Sizes.dp22 });
    if (chosen !== undefined) onChoose(chosen);
  };
  return <AppBarIcon name="three_dot" label="更多" onClick={() => void open()} />;
}
