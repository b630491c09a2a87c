/*
 * Shows one tab for each kind of warning, with the number of goods in its title and a filter by
 * type of goods in the app bar. The filters, the list views and the entries of `tabs` belong
 * together by their index. A selection in the filter goes to the list view of the current tab, and
 * the total that the list view reports comes back into `state.counts`, which the titles show.
 */
import type { ReactNode } from "react";
import { Tab, Tabs } from "@/base-ui/list/tabs";
import { BasePage } from "@/base-ui/pages/base-page";
import { DropDownFilterView } from "@/base-ui/widgets/filter/drop-down-filter-view";
import { CommonFilterId, Filters } from "@/base-ui/widgets/filter/filters";
import { GoodsTypeId } from "@/data/goods/goods-types";
import { Colors } from "@/theme/colors";
import { Sizes } from "@/theme/sizes";
import { herbalPieces } from "../inventory-goods/goods-word";
import { InventoryWarnTabType } from "./inventory-warn-agent";
import { InventoryWarnListView } from "./inventory-warn-list-view";

export interface WarnCounts {
  stockWarnShortageCount?: number | undefined;
  expiredWarnCount?: number | undefined;
  profitRatWarnCount?: number | undefined;
}

/**
 * Each entry is one option of the filter. Its ids become the option's `info`, from which the list
 * view builds its request.
 */
const goodsTypes = (): [title: string, ids: GoodsTypeId[]][] => [
  ["西药", [GoodsTypeId.medicineWest]],
  ["中成药", [GoodsTypeId.medicineChinesePatent]],
  ...herbalPieces(),
  ["中药颗粒", [GoodsTypeId.medicineChineseGranule]],
];

/**
 * Builds new filters on each call, because each tab needs a selection of its own. The options are
 * numbered from `CommonFilterId.others + 1`, so the first, "西药", gets that id and the second gets
 * `CommonFilterId.others + 2`.
 */
const goodsTypeFilter = (): Filters =>
  new Filters([
    {
      name: "筛选",
      subTips: "（可多选）",
      filters: [
        { id: CommonFilterId.all, title: "全部", exclusive: true, select: true, isDefault: true },
        ...goodsTypes().map(([title, info], index) => ({ id: CommonFilterId.others + index + 1, title, info })),
      ],
    },
  ]);

/**
 * `count` names the field of `WarnCounts` that belongs to the tab. `as const` keeps these names as
 * literal types, so that they can index the counts.
 */
const tabs = [
  { warnType: InventoryWarnTabType.inventoryWarning, title: "库存预警", count: "stockWarnShortageCount" },
  { warnType: InventoryWarnTabType.expirationWarning, title: "效期预警", count: "expiredWarnCount" },
  { warnType: InventoryWarnTabType.grossProfitAnomaly, title: "毛利异常", count: "profitRatWarnCount" },
] as const;

interface Props {
  /** the number of warnings, to show before the lists are loaded */
  warnInfo?: WarnCounts;
}

/** The goods with warnings, and what the supplies mall offers for them. */
export class InventoryWarnTabPage extends BasePage<Props, { counts: WarnCounts; currentTabIndex: number }> {
  /**
   * Without `warnInfo` the titles show 0 until the lists report their totals.
   */
  override state = { counts: this.props.warnInfo ?? {}, currentTabIndex: 0 };
  private readonly tabsTypeFilterInfo = tabs.map(goodsTypeFilter);
  private readonly _listViewRefs: (InventoryWarnListView | null)[] = [];

  override getAppBarTitle(): string {
    return "预警补货";
  }
  override getAppBarBottomLine(): boolean {
    return false;
  }
  override getBackgroundColor(): string {
    return Colors.white;
  }

  override getRightAppBarIcons(): ReactNode[] {
    const { currentTabIndex } = this.state;
    // The index is fixed for this render, so `onChange` reaches the list that the filter was drawn
    // for. It is also the key of the view, so another tab gets a new drop-down view instead of the
    // former tab's.
    const filters = this.tabsTypeFilterInfo[currentTabIndex]!;
    return [
      <DropDownFilterView
        key={currentTabIndex}
        filters={filters}
        filterGroup={filters.filters[0]!}
        style={{ paddingHorizontal: Sizes.listHorizontalMargin }}
        onChange={(selection) => this._listViewRefs[currentTabIndex]?.changeFilter(selection)}
      />,
    ];
  }

  /** Changes the tab and resets its filter. */
  private readonly changeTab = (currentTabIndex: number): void => {
    // The filter and the list must be reset together, otherwise the app bar would show a selection
    // that the rows don't follow.
    this.tabsTypeFilterInfo[currentTabIndex] = goodsTypeFilter();
    this._listViewRefs[currentTabIndex]?.resetFilter();
    this.setState({ currentTabIndex });
  };

  override renderContent(): ReactNode {
    return (
      <Tabs onChange={this.changeTab}>
        {tabs.map(({ warnType, title, count }, index) => (
          <Tab key={warnType} title={`${title}(${this.state.counts[count] ?? 0})`}>
            <InventoryWarnListView
              ref={(list) => {
                // React passes null when the list view is unmounted, which is why the calls
                // through these refs use `?.`.
                this._listViewRefs[index] = list;
              }}
              warnType={warnType}
              onTotal={(total) => this.setState(({ counts }) => ({ counts: { ...counts, [count]: total } }))}
            />
          </Tab>
        ))}
      </Tabs>
    );
  }
}
