/*
 * Extends the filter panel with a row below the employee group that opens a dialog for choosing
 * one person. The group's items are roles, and the person is stored on the selected role's item,
 * within the filters that the panel already holds. Changing the role or resetting the panel drops
 * the person first.
 */
import type { ReactNode } from "react";
import { DropdownArrowView } from "@/base-ui/views/icon-font";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { StatFilterPanelView } from "@/base-ui/widgets/filter/filter-panel-view-v2";
import type { FilterViewProps } from "@/base-ui/widgets/filter/filter-view";
import { type FilterGroup, FilterGroupId, type FilterItem } from "@/base-ui/widgets/filter/filters";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { dropEmployee, type EmployeeChoices, employeesOf, employeeTypeOf } from "./stat-filter";
import { StatisticsPersonnelFilterView } from "./stat-filter-employee-search-dialog";

const isEmployeeGroup = ({ id }: FilterGroup) => id === FilterGroupId.statEmployee;

/**
 * A filter panel with a choice of employees. The chosen one is the `info` of the selected item in the employee group.
 */
export class FilterViewExpansion extends StatFilterPanelView<FilterViewProps & EmployeeChoices> {
  override async _handleCheckItem(item: FilterItem, group: FilterGroup, disable = false): Promise<void> {
    // The person was picked from the list of one role and may be missing from that of another.
    if (isEmployeeGroup(group)) dropEmployee(this.filters);
    await super._handleCheckItem(item, group, disable, false);
  }

  protected override _handleReset(): void {
    dropEmployee(this.filters);
    super._handleReset();
  }

  private async _handleEmployeeCheck(item: FilterItem): Promise<void> {
    const selectEmployeeType = employeeTypeOf(item.id);
    // Opens with the people of this role; without a list for it, the dialog gets an empty one.
    const employee = await StatisticsPersonnelFilterView.show({
      selectEmployeeId: item.info?.id ?? "",
      selectEmployeeType,
      employeesSelectionData: employeesOf(this.props, selectEmployeeType) ?? [],
    });
    // Closing the dialog without a choice keeps the previous person.
    if (!employee) return;
    item.info = employee;
    // The item was changed in place, which React can't notice by itself.
    this.forceUpdate();
  }

  protected override _renderFilterGroupPanel(title = "", items: FilterItem[] = [], group: FilterGroup): ReactNode {
    return (
      <>
        {super._renderFilterGroupPanel(title, items, group)}
        {isEmployeeGroup(group) && group.getCurrentItems().map((item) => this._renderEmployeeCheckView(item))}
      </>
    );
  }

  /**
   * Without a chosen person the row reads "全部" and the role's title, meaning everyone in that
   * role.
   */
  private _renderEmployeeCheckView(item: FilterItem): ReactNode {
    return (
      <KivView
        key={item.id}
        style={{
          ...KIVStyles.rowAlignCenterSpaceBetween,
          height: Sizes.dp36,
          marginTop: Sizes.dp8,
          paddingHorizontal: Sizes.dp12,
          borderRadius: Sizes.dp4,
          backgroundColor: Colors.whiteSmoke,
        }}
        onClick={() => void this._handleEmployeeCheck(item)}
      >
        <KivText style={item.info ? TextStyles.t14NM : TextStyles.t14NT2}>
          {item.info?.name ?? `全部${item.title}`}
        </KivText>
        <DropdownArrowView />
      </KivView>
    );
  }
}
