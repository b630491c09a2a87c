import type { StyleProp } from "@host";
import { createRef, type ReactNode } from "react";
import { BaseComponent } from "@/base-ui/base-component";
import { IconFontView } from "@/base-ui/views/icon-font";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { Colors } from "@/theme/colors";
import { flattenStyles, KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { FilterView } from "./filter-view";
import type { FilterGroup, Filters } from "./filters";
import { showFilterPanel } from "./show-filter-panel";

export interface DropDownFilterViewProps {
  filters: Filters;
  /** the group of `filters` that this header belongs to */
  filterGroup: FilterGroup;
  /** shown in grey while nothing is chosen */
  defaultShowText?: string | undefined;
  defaultShowTextNoGray?: boolean | undefined;
  /** replaces the names of the chosen items */
  text?: string | undefined;
  /** whether the view is the head of a dialog, with round corners and the height `viewHeight` */
  selectMode?: boolean | undefined;
  viewHeight?: number | undefined;
  style?: StyleProp;
  /** gets the selection of all groups */
  onChange?: ((filters: Filters) => void) | undefined;
}

/** Shows what is chosen in a filter group. A tap opens the group's panel below. */
export class DropDownFilterView extends BaseComponent<DropDownFilterViewProps, { selected: boolean }> {
  override state = { selected: false };
  private readonly header = createRef<KivView>();

  private readonly _showFilterView = async (): Promise<void> => {
    const { filters, filterGroup } = this.props;
    this.setState({ selected: true });
    const selection = await showFilterPanel(this.header.current, (height) => (
      <FilterView filters={filters} currentFilterGroup={filterGroup} height={height} />
    )).finally(() => this.setState({ selected: false }));
    if (!selection) return;
    // apply the selection to the present set, which the page may have replaced meanwhile
    this.props.filters.fillSelectAttrs(selection);
    this.requestRender();
    this.props.onChange?.(selection);
  };

  override render(): ReactNode {
    const { filterGroup, text, defaultShowText, defaultShowTextNoGray, selectMode, viewHeight, style } = this.props;
    const chosen = filterGroup.getCurrentItems();
    const title =
      text ??
      chosen
        .map((item) => (item.isDefault && item.defaultTitle) || item.displayTitle)
        .filter(Boolean)
        .join(",");
    const isActive = this.state.selected || chosen.some((item) => !item.isDefault);
    const isGrey = !title && !defaultShowTextNoGray;
    return (
      <KivView
        ref={this.header}
        style={{
          ...KIVStyles.rowAlignCenter,
          gap: Sizes.dp4,
          height: Sizes.dp44,
          ...(selectMode && {
            height: viewHeight,
            borderTopLeftRadius: Sizes.dp12,
            borderTopRightRadius: Sizes.dp12,
          }),
          ...flattenStyles(style),
        }}
        onClick={this._showFilterView}
      >
        <KivText
          numberOfLines={1}
          style={[
            TextStyles.t14NT1,
            { flexShrink: 1, color: isGrey ? Colors.T4 : isActive ? Colors.mainColor : Colors.T1 },
          ]}
        >
          {title || defaultShowText}
        </KivText>
        <IconFontView
          name={this.state.selected ? "Dropup_Triangle" : "Dropdown_Triangle"}
          size={Sizes.dp14}
          color={isActive ? Colors.mainColor : Colors.P1}
        />
      </KivView>
    );
  }
}
