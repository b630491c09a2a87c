import { type StyleProp, View } from "@host";
import type { ReactNode } from "react";
import { IconFontView } from "@/base-ui/views/icon-font";
import { KivView } from "@/base-ui/views/kiv-view";
import { SearchInput } from "@/base-ui/views/search-input";
import { Colors } from "@/theme/colors";
import { flattenStyles, KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { DropDownFilterView } from "../filter/drop-down-filter-view";
import type { Filters } from "../filter/filters";

export interface SearchBarWithDropDownFilterProps {
  placeholder?: string | undefined;
  filters: Filters;
  /** whether the list is shown as a board */
  hasKanbanMode?: boolean | undefined;
  style?: StyleProp;
  /** called when the search field is tapped */
  onChange?: (() => void) | undefined;
  /** gets the selection of all groups */
  onFilterChange?: ((selection: Filters) => void) | undefined;
  /** gets the mode before the switch */
  onSwitchMode?: ((hasKanbanMode: boolean) => void) | undefined;
}

/** The head of a list that can also be shown as a board: a search field, and a header for each filter group. */
export function SearchBarWithDropDownFilter(props: SearchBarWithDropDownFilterProps): ReactNode {
  const { placeholder, filters, hasKanbanMode = false, onSwitchMode } = props;
  return (
    <View style={{ ...KIVStyles.bottomLine, backgroundColor: Colors.white, ...flattenStyles(props.style) }}>
      <View style={{ ...KIVStyles.rowAlignCenter, height: Sizes.dp52, paddingLeft: Sizes.listHorizontalMargin }}>
        <SearchInput placeholder={placeholder} editable={false} onChange={() => props.onChange?.()} />
        <KivView
          airTestKey={hasKanbanMode ? "列表" : "看板"}
          style={{ ...KIVStyles.centerChild, width: Sizes.dp52, height: "100%" }}
          onClick={() => onSwitchMode?.(hasKanbanMode)}
        >
          <IconFontView name={hasKanbanMode ? "single row" : "board_1"} color={Colors.black} />
        </KivView>
      </View>
      <View style={{ flexDirection: "row", paddingHorizontal: Sizes.dp8 }}>
        {filters.filters.map((group, index) => (
          <DropDownFilterView
            key={group.id ?? index}
            filters={filters}
            filterGroup={group}
            defaultShowText={group.name}
            style={{ flex: 1, justifyContent: "center", paddingHorizontal: Sizes.dp8 }}
            onChange={props.onFilterChange}
          />
        ))}
      </View>
    </View>
  );
}
