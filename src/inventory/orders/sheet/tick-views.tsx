import { View } from "@host";
import type { ReactNode } from "react";
import { KivCheckbox } from "@/base-ui/buttons/kiv-checkbox";
import { ToolBar, ToolBarButtonStyle1 } from "@/base-ui/tool-bar/tool-bar";
import { KivView } from "@/base-ui/views/kiv-view";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";

interface Props {
  isTicked: boolean;
  /** undefined if the row can't be selected */
  onClick: (() => void) | undefined;
  isLast: boolean;
  /** shown below the row while it is ticked */
  details?: ReactNode;
  airTestKey?: string;
  children: ReactNode;
}

/** A row of a `SheetCard` with a checkbox. A tap anywhere on it selects it. */
export const TickRow = ({ isTicked, onClick, isLast, details, airTestKey, children }: Props): ReactNode => (
  <View style={isLast ? undefined : KIVStyles.bottomLine}>
    <KivView airTestKey={airTestKey} style={{ ...KIVStyles.rowAlignCenter, gap: Sizes.dp12 }} onClick={onClick}>
      <View style={{ pointerEvents: "none" }}>
        <KivCheckbox size={Sizes.dp18} enable={!!onClick} check={isTicked} />
      </View>
      <View style={{ flex: 1 }}>{children}</View>
    </KivView>
    {isTicked && !!details && (
      <View style={{ paddingLeft: Sizes.dp18 + Sizes.dp12, paddingBottom: Sizes.dp4 }}>{details}</View>
    )}
  </View>
);

interface BarProps {
  /** the text of the button, for what is done with the selected rows */
  action: string;
  ticked: number;
  tickable: number;
  onTickAll: (all: boolean) => void;
  onClick: () => void;
}

/** A bar below `TickRow`s, to select all and to continue. */
export const TickAllBar = ({ action, ticked, tickable, onTickAll, onClick }: BarProps): ReactNode => (
  <ToolBar>
    <View style={{ flex: 1, alignItems: "flex-start", paddingLeft: Sizes.dp8 }}>
      <KivCheckbox
        text="全选"
        size={Sizes.dp18}
        enable={tickable > 0}
        check={ticked > 0 && ticked === tickable}
        onChange={onTickAll}
      />
    </View>
    <ToolBarButtonStyle1
      text={ticked > 0 ? `${action}（${ticked}）` : action}
      onClick={ticked > 0 ? onClick : undefined}
    />
  </ToolBar>
);
