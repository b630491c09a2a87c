import { type HostNode, View } from "@host";
import { createRef, type ReactElement, type ReactNode } from "react";
import { BaseComponent } from "@/base-ui/base-component";
import { TouchArea } from "@/base-ui/buttons/touch-area";
import { BadgeMark } from "@/base-ui/views/badge";
import { IconFontView } from "@/base-ui/views/icon-font";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import type { ScanSearch } from "@/base-ui/views/scan-search";
import { SearchInput } from "@/base-ui/views/search-input";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { FilterView, type FilterViewProps } from "../filter/filter-view";
import type { Filters } from "../filter/filters";
import { showFilterPanel } from "../filter/show-filter-panel";

export interface SearchBarWithFilterProps<T = any> {
  placeholder?: string | undefined;
  value?: string | undefined;
  /** false: the text can't be edited here, and a tap reports it, so that the page can open a search page */
  editable?: boolean | undefined;
  onChange?: ((text: string) => void) | undefined;
  /** When given, codes can be scanned, and this function looks them up. */
  qrScanGenerator?: ScanSearch<T> | undefined;
  qrScanRsp?: ((reply: T | undefined) => void) | undefined;
  /** The filters, with what is chosen. Without groups there is no filter button. */
  filters?: Filters | undefined;
  showClear?: boolean | undefined;
  /** drawn between the field and the filter button */
  suffix?: ReactNode;
  /** gets the selection */
  onFilterChange?: ((selection: Filters) => void) | undefined;
}

/** The head of a list page: a search field and the active filters. */
export class SearchBarWithFilter<P extends SearchBarWithFilterProps = SearchBarWithFilterProps> extends BaseComponent<
  P,
  { activeFilterView: boolean }
> {
  /** whether the filter panel is open */
  override state = { activeFilterView: false };
  private readonly bar = createRef<HostNode>();

  protected createPanel(props: FilterViewProps): ReactElement<FilterViewProps> {
    return <FilterView {...props} />;
  }

  protected readonly _handleFilterClick = async (): Promise<void> => {
    const { filters, showClear } = this.props;
    if (!filters) return;
    this.setState({ activeFilterView: true });
    const selection = await showFilterPanel(this.bar.current, (height) =>
      this.createPanel({ filters, height, showClear }),
    ).finally(() => this.setState({ activeFilterView: false }));
    if (selection) this.changeFilter(selection);
  };

  protected changeFilter(selection: Filters): void {
    this.props.filters!.fillSelectAttrs(selection);
    this.requestRender();
    this.props.onFilterChange?.(selection);
  }

  override render(): ReactNode {
    const { placeholder, value, editable, onChange, qrScanGenerator, qrScanRsp, filters } = this.props;
    const hasFilters = !!filters?.filters.length;
    return (
      <View style={{ ...KIVStyles.bottomLine, backgroundColor: Colors.white }}>
        <View
          // the filter panel opens below this row and covers the line with the active filters, which it shows itself
          ref={this.bar}
          style={{
            ...KIVStyles.rowAlignCenter,
            height: Sizes.dp52,
            paddingLeft: Sizes.listHorizontalMargin,
            paddingRight: hasFilters ? 0 : Sizes.listHorizontalMargin,
          }}
        >
          <SearchInput
            placeholder={placeholder}
            value={value}
            editable={editable}
            onChange={onChange}
            qrScanGenerator={qrScanGenerator}
            qrScanRsp={qrScanRsp}
          />
          {this.props.suffix}
          {hasFilters && this.renderFilterButton(filters)}
        </View>
        {hasFilters && this.renderFilters(filters)}
      </View>
    );
  }

  private renderFilterButton(filters: Filters): ReactNode {
    const isActive = filters.isFiltered || this.state.activeFilterView;
    return (
      <KivView
        airTestKey="筛选"
        style={{ ...KIVStyles.centerChild, width: Sizes.dp52, height: "100%" }}
        onClick={this._handleFilterClick}
      >
        <IconFontView name="filter" color={isActive ? Colors.mainColor : Colors.black} />
        {filters.isFiltered && (
          <View style={{ position: "absolute", right: Sizes.dp10, top: Sizes.dp12 }}>
            <BadgeMark value="" />
          </View>
        )}
      </KivView>
    );
  }

  /** the line with the active filters, below the search field */
  protected renderFilters(filters: Filters): ReactNode {
    const titles = filters.getEnableTitleNames();
    if (titles.length === 0) return null;
    return (
      <View style={{ ...KIVStyles.rowAlignCenter, height: Sizes.dp36, paddingLeft: Sizes.listHorizontalMargin }}>
        <KivText style={[TextStyles.t14NT2, { flex: 1 }]} numberOfLines={1}>
          {titles.join("，")}
        </KivText>
        {this.renderClearButton(filters)}
      </View>
    );
  }

  protected renderClearButton(filters: Filters): ReactNode {
    if (!filters.isFiltered) return null;
    return (
      <KivView
        style={{ ...KIVStyles.centerChild, height: Sizes.dp32, paddingHorizontal: Sizes.listHorizontalMargin }}
        onClick={() => this.changeFilter(filters.getDefaultFilter())}
      >
        <TouchArea width={Sizes.dp44} height={Sizes.dp32} />
        <KivText style={TextStyles.t14NM}>清除</KivText>
      </KivView>
    );
  }
}
