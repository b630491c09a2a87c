import { createRef, type ReactElement, type ReactNode } from "react";
import { BaseComponent } from "@/base-ui/base-component";
import { pxToDp } from "@/base-ui/utils/ui-utils";
import { DropdownArrowView } from "@/base-ui/views/icon-font";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { FilterPanelViewV2 } from "./filter-panel-view-v2";
import type { FilterViewProps } from "./filter-view";
import type { Filters } from "./filters";
import { showFilterPanel } from "./show-filter-panel";

export interface StatisticsTimeFilterViewProps {
  filters: Filters;
  height?: number | undefined;
  /** gets the selection */
  onChange?: ((selection: Filters) => void) | undefined;
}

/** The height needed for a period, its wheels, the buttons, and the area below that closes the panel. */
const roomForWheels = pxToDp(480);

/** The bar that shows the period of a report or list. A tap opens the filter panel. */
export class StatisticsTimeFilterView<
  P extends StatisticsTimeFilterViewProps = StatisticsTimeFilterViewProps,
  S = object,
> extends BaseComponent<P, S> {
  /** the current selection; it is kept when the owner passes other filters */
  defaultFilterItem: Filters = this.props.filters.getSelection();
  protected readonly header = createRef<KivView>();

  protected createPanel(props: FilterViewProps): ReactElement<FilterViewProps> {
    return <FilterPanelViewV2 {...props} />;
  }

  protected readonly _showFilterView = async (): Promise<void> => {
    const filters = this.props.filters.copy();
    filters.fillSelectAttrs(this.defaultFilterItem);
    const panel = (height: number) => this.createPanel({ filters, height });
    const selection = await showFilterPanel(this.header.current, panel, roomForWheels);
    if (!selection) return;
    this.defaultFilterItem = selection;
    this.requestRender();
    this.props.onChange?.(selection);
  };

  /** The period is the first group's choice. */
  protected _formatterTimeToString(): string {
    const chosen = this.defaultFilterItem.filters[0]?.filters ?? [];
    return chosen.map((item) => item.displayTitle).join("，");
  }

  override render(): ReactNode {
    return (
      <KivView
        ref={this.header}
        style={{
          ...KIVStyles.rowAlignCenter,
          flexShrink: 1,
          gap: Sizes.dp4,
          height: this.props.height ?? Sizes.dp48,
          paddingHorizontal: Sizes.listHorizontalMargin,
          backgroundColor: Colors.white,
        }}
        onClick={this._showFilterView}
      >
        <KivText style={[TextStyles.t16NT1, { flexShrink: 1 }]} numberOfLines={1}>
          {this._formatterTimeToString()}
        </KivText>
        <DropdownArrowView />
      </KivView>
    );
  }
}
