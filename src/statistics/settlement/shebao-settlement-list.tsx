/*
 * Shows the settlement page: a month filter and the number of statements above the list. A chosen
 * month goes to the bloc, which loads it, and both the count here and the list below are drawn
 * from the bloc's state.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { BaseBlocPage } from "@/base-ui/pages/base-page";
import { KivText } from "@/base-ui/views/kiv-text";
import { DropDownFilterView } from "@/base-ui/widgets/filter/drop-down-filter-view";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { TextStyles } from "@/theme/text-styles";
import { monthFilters } from "./settlement-months";
import { ShebaoSettleListView } from "./shebao-settle-list-view";
import { ShebaoSettlementListBloc } from "./shebao-settlement-list-bloc";

/** The monthly statements of the medical insurances. */
export class ShebaoSettlementList extends BaseBlocPage<ShebaoSettlementListBloc> {
  override bloc = new ShebaoSettlementListBloc();
  /**
   * Kept as a field, because monthFilters() makes a new set with the latest month selected on each
   * call. That month is also the one the bloc loads first, so filter and list agree before a
   * choice is made.
   */
  private readonly months = monthFilters();

  override getAppBarTitle(): string {
    return "医保结算";
  }
  override getAppBarBottomLine(): boolean {
    return false;
  }
  override getBackgroundColor(): string {
    return Colors.white;
  }

  override renderContent(): ReactNode {
    // Counts the whole month, not the rows revealed so far: 12 while the list shows ten. During
    // loading it is 0, and the text is hidden.
    const count = this.bloc.currentState.allSettlementList.length;
    return (
      <View style={KIVStyles.flex1}>
        <View
          style={{
            ...KIVStyles.rowAlignCenterSpaceBetween,
            ...KIVStyles.bottomLine,
            ...KIVStyles.listHorizontalPadding,
          }}
        >
          <DropDownFilterView
            filters={this.months}
            filterGroup={this.months.filters[0]!}
            onChange={(selection) => this.bloc.requestChangeFilter(selection.filters[0]!)}
          />
          {count > 0 && <KivText style={TextStyles.t14NT3}>{`共${count}张清算单`}</KivText>}
        </View>
        <ShebaoSettleListView />
      </View>
    );
  }
}
