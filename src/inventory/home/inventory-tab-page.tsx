/*
 * Shows the start page for stock work: a count of goods, rows for the warnings that have hits, and
 * a grid of the kinds of orders. Two streams feed it after mounting. A new goods response from the
 * bloc makes the page count the warnings into its state, while news about waiting orders makes it
 * fetch their numbers and push them into the grid items, bypassing the page state. A tap on a
 * warning opens the goods list filtered by it; a grid item opens its own URL or, lacking one, the
 * warnings page.
 */
import { View } from "@host";
import { subYears } from "date-fns";
import type { ReactNode } from "react";
import { distinctUntilChanged, map, startWith, switchMap } from "rxjs";
import { environment } from "@/base-business/environment";
import { reportPointApi, runFuncStatPoint, StatisticalPointKeyConstants } from "@/base-business/usage-report";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { BaseBlocNetworkPage } from "@/base-ui/pages/base-page";
import { ListSettingItem, ListSettingItemStyle } from "@/base-ui/settings/list-setting-item";
import { IconFontView } from "@/base-ui/views/icon-font";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { BlocHelper } from "@/bloc/bloc-helper";
import { newsOf } from "@/bloc/page-news";
import { GoodsAgent } from "@/data/goods/goods-agent";
import { WarnType } from "@/data/goods/stock-codes";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { FontFamilies, TextStyles } from "@/theme/text-styles";
import { mayEnter } from "@/user-center/module-access";
import { userCenter } from "@/user-center/user-center";
import { ModuleGrid } from "@/views/home/module-grid";
import { InventoryAgent } from "../data/inventory-agent";
import { PortalAgent } from "../data/portal-agent";
import { goodsWord } from "../inventory-goods/goods-word";
import { InventoryMedicineListBloc } from "../inventory-goods/list/inventory-medicine-list-bloc";
import { InventoryMedicineListPage } from "../inventory-goods/list/inventory-medicine-list-page";
import { InventoryReceptionAgent } from "../inventory-reception/data/inventory-reception-agent";
import { InventoryWarnTabPage, type WarnCounts } from "../warn/inventory-warn-tab-page";
import { inventoryModules, ModuleListItem, ModuleTypes, type StoreTodos } from "./module-list";

/**
 * The order here is the order of the rows on the page, and countWarnings asks for one figure per
 * type listed.
 */
const warnings: [title: string, type: WarnType][] = [
  ["库存预警", WarnType.stock],
  ["效期预警", WarnType.expired],
  ["毛利异常", WarnType.profitRat],
];

interface ViewState {
  /** how many goods have each warning, in what is shown */
  warned: Partial<Record<WarnType, number | undefined>>;
}

const cardStyle = {
  marginTop: Sizes.dp8,
  marginHorizontal: Sizes.dp8,
  borderRadius: Sizes.dp6,
  overflow: "hidden",
} as const;

/** The numbers of waiting requisitions. Only the list of requisitions contains them. */
async function loadRequisitionCounts(): Promise<StoreTodos> {
  const endDate = new Date();
  // The reply carries the counts beside the rows, so one row is enough. The query covers the year
  // up to now.
  const query = { begDate: subYears(endDate, 1), endDate, offset: 0, limit: 1 };
  const { inTodoCount, outTodoCount, reviewTodoCount } = await InventoryReceptionAgent.getInventoryReceptionList(query);
  return { inTodoCount, outTodoCount, reviewTodoCount };
}

/** The start page for stock keepers, with the goods, their warnings and all kinds of stock orders. */
export class InventoryTabPage extends BaseBlocNetworkPage<InventoryMedicineListBloc, object, ViewState> {
  override state: ViewState = { warned: {} };
  override bloc = new InventoryMedicineListBloc();
  /**
   * The entry without a URL is kept only if the environment names a mall host. Access is decided
   * once, when the page is created.
   */
  private readonly modules = inventoryModules
    .filter(({ ids, url }) => mayEnter(userCenter.clinic, ids) && (url || environment.mallHostname))
    .map((params) => new ModuleListItem(params));
  /**
   * Kept between refreshes and merged into, so a request that fails leaves its earlier numbers in
   * place.
   */
  private readonly todos: StoreTodos = {};

  @runFuncStatPoint({ key: StatisticalPointKeyConstants.Inventory_TabPage })
  override componentDidMount(): void {
    super.componentDidMount();
    // loaded early, because orders need it to name the types of goods
    void GoodsAgent.getGoodsClassificationWithStock(false).catchIgnore();
    BlocHelper.connectLoadingStatus(this.bloc, this);
    // As long as the response stays the same object, other state changes start no new count. When
    // a newer response arrives, switchMap drops a count still running, so late figures can't
    // overwrite current ones. Without a response the warnings are emptied.
    this.bloc.state
      .pipe(
        map(({ lastSearchResponse }) => lastSearchResponse),
        distinctUntilChanged(),
        switchMap((goods) => (goods ? this.countWarnings() : [{}])),
      )
      .subscribe((warned) => this.setState({ warned }))
      .addToDisposableBag(this);
    // startWith triggers the first load at once, without waiting for news.
    newsOf(InventoryAgent.refreshDashboardTodoCount)
      .pipe(startWith(undefined))
      .subscribe(() => void this._refreshDashboardTodoCount())
      .addToDisposableBag(this);
  }

  /** Counts what the lists behind the warnings show. A figure that can't be loaded isn't shown. */
  private async countWarnings(): Promise<ViewState["warned"]> {
    // Each request ignores its own failure; otherwise one would make Promise.all reject and lose
    // the other figures too.
    const counts = warnings.map(async ([, type]) => [type, await this.bloc.countWarned(type).catchIgnore()] as const);
    return Object.fromEntries(await Promise.all(counts));
  }

  /** Updates the numbers of waiting orders. If they can't be loaded, the old ones stay. */
  private async _refreshDashboardTodoCount(): Promise<void> {
    // If the entry for requisitions isn't on the page, their list isn't queried.
    const hasRequisitions = this.modules.some(({ params }) => params.id === ModuleTypes.pharmacyTrans);
    const [portalDetail, requisitions] = await Promise.all([
      PortalAgent.getPortalTodoDetail().catchIgnore(),
      hasRequisitions ? loadRequisitionCounts().catchIgnore() : undefined,
    ]);
    // The page may have been closed during the requests; then nothing is updated.
    if (this.bloc.isDisposed) return;
    // Object.assign skips an undefined source, as left by a failed or omitted request.
    Object.assign(this.todos, portalDetail, requisitions);
    for (const item of this.modules) item.showCount(this.todos);
  }

  override getAppBarTitle(): string {
    return "库存";
  }
  override reloadData(): void {
    void this.bloc.requestReload();
  }

  override getAPPBarCustomTitle(): ReactNode {
    const { hasMorePharmacy, placeName } = this.bloc.currentState;
    if (!hasMorePharmacy) return undefined;
    return (
      <KivView
        airTestKey={placeName}
        style={{ ...KIVStyles.rowAlignCenter, gap: Sizes.dp4, height: Sizes.dp44 }}
        onClick={() => void this.bloc.requestModifyPharmacyType()}
      >
        <KivText style={[TextStyles.t18MT1, { flexShrink: 1 }]} numberOfLines={1}>
          {placeName}
        </KivText>
        <IconFontView name="arrow_down" size={Sizes.dp16} color={Colors.T2} />
      </KivView>
    );
  }

  override renderContent(): ReactNode {
    return (
      <KivScrollView style={{ flex: 1 }}>
        <View style={cardStyle}>{this._renderMedicineMaterials()}</View>
        {this.renderWarnings()}
        <ModuleGrid items={this.modules} onOpen={this.openModule} />
      </KivScrollView>
    );
  }

  /**
   * As an arrow property it keeps its this when the grid calls it. The figures are read at the
   * moment of the tap, so they match what the page shows.
   */
  private readonly openModule = ({ url }: ModuleListItem): void => {
    const { warned } = this.state;
    const warnInfo: WarnCounts = {
      stockWarnShortageCount: warned[WarnType.stock],
      expiredWarnCount: warned[WarnType.expired],
      profitRatWarnCount: warned[WarnType.profitRat],
    };
    void KIVNavigator.navigateToPage(url ?? <InventoryWarnTabPage warnInfo={warnInfo} />);
  };

  private openGoods(warnType?: WarnType): void {
    // Takes the clinic from the query behind this page, so that the list opens for the same one.
    const { clinicId } = this.bloc.currentState.queryParams;
    void InventoryMedicineListPage.show({ warnType, clinicId });
  }

  private _renderMedicineMaterials(): ReactNode {
    const { lastSearchResponse } = this.bloc.currentState;
    // Before the first response there is no count, so the row is left out rather than showing 0.
    if (!lastSearchResponse) return null;
    return this.renderCount(goodsWord(), lastSearchResponse.saleCount, () => {
      void reportPointApi({ key: StatisticalPointKeyConstants.Inventory_tabPage_medicine });
      this.openGoods();
    });
  }

  private renderWarnings(): ReactNode {
    const { warned } = this.state;
    // A count of 0 is hidden just like one that is missing. If two of the three remain, only the
    // first gets a line below it, because the last row has none.
    const shown = warnings.filter(([, type]) => warned[type]);
    if (shown.length === 0) return null;
    return (
      <View style={cardStyle}>
        {shown.map(([title, type], index) => (
          <View key={type}>
            {this.renderCount(title, warned[type], () => this.openGoods(type), index < shown.length - 1, Colors.Y2)}
          </View>
        ))}
      </View>
    );
  }

  /**
   * An undefined count, such as a missing saleCount, is shown as 0.
   */
  private renderCount(
    title: string,
    count = 0,
    onClick: () => void,
    bottomLine = false,
    color: string = Colors.T1,
  ): ReactNode {
    return (
      <ListSettingItem
        title={title}
        titleStyle={TextStyles.t16NT1}
        itemStyle={ListSettingItemStyle.expandIcon}
        contentStyle={{ alignItems: "flex-end" }}
        contentBuilder={() => (
          <KivText style={[TextStyles.t18MT1, { color, fontFamily: FontFamilies.DINMittelschriftAlternate }]}>
            {count}
          </KivText>
        )}
        bottomLine={bottomLine}
        onClick={onClick}
      />
    );
  }
}
