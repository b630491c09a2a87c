/*
 * Adapts the shared time filter bar to reports by overriding two hooks of its base class: one
 * picks the panel for changing filters, the other builds the text of the bar.
 */
import type { ReactElement } from "react";
import { StatFilterPanelView } from "@/base-ui/widgets/filter/filter-panel-view-v2";
import type { FilterViewProps } from "@/base-ui/widgets/filter/filter-view";
import { CommonFilterId } from "@/base-ui/widgets/filter/filters";
import {
  StatisticsTimeFilterView,
  type StatisticsTimeFilterViewProps,
} from "@/base-ui/widgets/filter/statistics-time-filter-view";
import { FilterViewExpansion } from "./filter-view-expansion";
import { type EmployeeChoices, periodText } from "./stat-filter";

export interface StatFilterViewProps extends StatisticsTimeFilterViewProps {
  /** only if the filters contain the employee group */
  employees?: EmployeeChoices | undefined;
}

/** The filter bar above a report. It shows the period and all filters that aren't at their default. */
export class StatFilterView extends StatisticsTimeFilterView<StatFilterViewProps> {
  protected override createPanel(props: FilterViewProps): ReactElement<FilterViewProps> {
    // The mere presence of `employees` decides. An object without lists still opens the panel with
    // the employee choice.
    const { employees } = this.props;
    return employees ? <FilterViewExpansion {...props} {...employees} /> : <StatFilterPanelView {...props} />;
  }

  protected override _formatterTimeToString(): string {
    // Relies on the period being the first group. An employee's name in `info` wins even over a
    // default item, so 张三 chosen under the default "开单人" gives "2026-03-01 ~ 2026-03-31，张三", while
    // a default without a name adds nothing.
    const [period, ...others] = this.defaultFilterItem.getCurrentItems();
    const isCustom = period?.id === CommonFilterId.asyncFilter;
    return [
      isCustom && period.timeRange ? periodText(period.timeRange) : period?.title,
      ...others.flatMap(({ info, isDefault, title }) => info?.name ?? (isDefault ? [] : title)),
    ].join("，");
  }
}
