/*
 * Lays out the order reports below a bar with period and shop filters, and shares them as a
 * picture. Filter changes go to the bloc as selections, and the page renders from the bloc's
 * state, giving each card its own loading state and error. The shop filters belong to the page
 * itself and are rebuilt when the list of bound shops arrives. Refs to two capture views connect
 * the rendered reports with sharing.
 */
import { View } from "@host";
import { createRef, type ReactNode } from "react";
import { BaseBlocPage } from "@/base-ui/pages/base-page";
import { Range } from "@/base-ui/utils/collections";
import { pxToDp, UIUtils } from "@/base-ui/utils/ui-utils";
import { AssetImageView } from "@/base-ui/views/asset-image";
import { CaptureView } from "@/base-ui/views/capture-view";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { DropDownFilterView } from "@/base-ui/widgets/filter/drop-down-filter-view";
import { StatisticsTimeFilterView } from "@/base-ui/widgets/filter/statistics-time-filter-view";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { userCenter } from "@/user-center/user-center";
import { dayText, periodText } from "../filter/stat-filter";
import { shareReportPicture } from "../share/share-report-picture";
import { StatisticsShareButton } from "../share/statistics-share-button";
import { IncomeTrendCard } from "../views/income-trend-card";
import { OrderSummaryCard, SalesTopCard } from "./order-cards";
import { periodFilters, shopFilters } from "./order-cloud-filters";
import { OrderCloudPageBloc } from "./order-cloud-page-bloc";

/**
 * Used for both the app bar and the shared picture.
 */
const title = "订单云统计";

/** Doesn't show chosen days in the bar, because there is no room beside the shop. The summary below contains them. */
class PeriodFilterView extends StatisticsTimeFilterView {
  protected override _formatterTimeToString(): string {
    const [period] = this.defaultFilterItem.getCurrentItems();
    // For chosen days this gives the "选择时间" that `periodFilters` has set.
    return period?.defaultTitle ?? period?.title ?? "";
  }
}

/** The sales of the clinic's online shops. With a `date`, only of that day. */
export class OrderCloudPage extends BaseBlocPage<OrderCloudPageBloc, { date?: Date | undefined }> {
  /**
   * Takes `date` once, when the page is created. A later change of the prop would alter the bar
   * but not the query.
   */
  override bloc = new OrderCloudPageBloc({ date: this.props.date });
  private readonly filters = periodFilters();
  /**
   * Has just the two "all" entries, so the bar can be drawn before the shops are known.
   */
  private otherFilters = shopFilters(undefined);
  private readonly _reportRef = createRef<CaptureView>();
  private readonly _shareIconRef = createRef<CaptureView>();

  override componentDidMount(): void {
    super.componentDidMount();
    // if the list can't be loaded, all shops stay selected
    userCenter
      .getEcAuthBindList()
      .then((bindings) => {
        // Replacing the filters loses no choice, because until now there was nothing but "all" to
        // select. The field isn't React state, hence the explicit render.
        this.otherFilters = shopFilters(bindings);
        this.requestRender();
      })
      .catchIgnore();
  }

  override getAppBarTitle(): string {
    return title;
  }
  override getAppBarBgColor(): string {
    return Colors.transparent;
  }
  override getAppBarBottomLine(): boolean {
    return false;
  }
  override getRightAppBarIcons(): ReactNode[] {
    // The page of a single day offers sharing only if `isManagerModule` is set. Without a `date`
    // the button is there for everybody.
    const mayShare = !this.props.date || userCenter.clinic?.isManagerModule;
    return mayShare ? [<StatisticsShareButton key="share" onShareWx={() => void this.handleWxShare()} />] : [];
  }
  override getShowStatusBar(): boolean {
    return false;
  }
  override getBottomSafeAreaColor(): string {
    return Colors.window_bg;
  }

  /**
   * The picture comes first and is positioned absolutely, so it lies behind the transparent bar
   * and takes no room. The empty view keeps the bar below the system's status bar, as
   * `getShowStatusBar` returns false.
   */
  override getAppBar(): ReactNode {
    return (
      <>
        <AssetImageView
          name="statistics_bg"
          ignoreTheme={false}
          style={{ position: "absolute", top: 0, left: 0, width: "100%", height: pxToDp(240) }}
        />
        <View style={{ height: UIUtils.safeStatusHeight() }} />
        {super.getAppBar()}
      </>
    );
  }

  private async handleWxShare(): Promise<void> {
    const { orderSummaryData, orderCloudSaleTopData, orderCloudDailyRevenueList } = this.bloc.currentState;
    const parts = [orderSummaryData, orderCloudSaleTopData, orderCloudDailyRevenueList];
    // A report that loads again counts as incomplete even though its old figures are still on the
    // screen.
    const isComplete = parts.every(({ loading, error }) => !loading && !error);
    // `report` is the whole content, `icon` just the summary card within it.
    await shareReportPicture({
      title,
      isComplete,
      report: this._reportRef.current,
      icon: this._shareIconRef.current,
    });
  }

  private _renderFilterView(): ReactNode {
    // A fixed day replaces the period filter by plain text, so the period can't be changed then,
    // while platform and shop still can. In the row, `flexShrink` equals the index: the platform
    // (0) keeps its width and the shop (1) gives way when a name is long.
    const { date } = this.props;
    return (
      <View
        style={{
          ...KIVStyles.rowAlignCenter,
          gap: Sizes.dp12,
          marginHorizontal: Sizes.dp8,
          marginBottom: Sizes.dp4,
          paddingRight: Sizes.dp12,
          borderRadius: Sizes.dp6,
          overflow: "hidden",
          backgroundColor: Colors.white,
        }}
      >
        <View style={{ flexGrow: 1, flexDirection: "row" }}>
          {date ? (
            <KivText style={[TextStyles.t14NT1, { paddingLeft: Sizes.dp12 }]}>{dayText(date)}</KivText>
          ) : (
            <PeriodFilterView
              filters={this.filters}
              onChange={(selection) => this.bloc.requestUpdateFilter(selection, false)}
            />
          )}
        </View>
        {this.otherFilters.filters.map((group, index) => (
          <DropDownFilterView
            key={index}
            filters={this.otherFilters}
            filterGroup={group}
            style={{ flexShrink: index }}
            onChange={(selection) => this.bloc.requestUpdateFilter(selection, true)}
          />
        ))}
      </View>
    );
  }

  /**
   * What lies inside the outer `CaptureView` becomes part of the shared picture. The filter bar is
   * rendered elsewhere and is left out.
   */
  private _renderContentView(): ReactNode {
    const { paramOptions, orderSummaryData, orderCloudSaleTopData, orderCloudDailyRevenueList, incomeTrendLabelType } =
      this.bloc.currentState;
    // `IncomeTrendCard` takes `points` instead of `data`, so the report is split and just its
    // status is spread.
    const { data: points = [], ...trendStatus } = orderCloudDailyRevenueList;
    // Comes from the query in the state, not from the filter, so it names the days that were
    // requested. Equal dates give a single one.
    const period = periodText(new Range(paramOptions.beginDate, paramOptions.endDate));
    // If this is empty, `OrderSummaryCard` omits its line.
    const shop = this.otherFilters.getEnableTitleNames().join("，");
    // Loads all three reports again, not just the one whose card asks for it.
    const retry = () => this.bloc.requestReload();
    return (
      <CaptureView ref={this._reportRef} style={{ padding: Sizes.dp8, paddingTop: Sizes.dp4, gap: Sizes.dp8 }}>
        <CaptureView ref={this._shareIconRef}>
          <OrderSummaryCard {...orderSummaryData} period={period} shop={shop} onRetry={retry} />
        </CaptureView>
        <SalesTopCard {...orderCloudSaleTopData} onRetry={retry} />
        <IncomeTrendCard
          title="实收金额趋势"
          type={incomeTrendLabelType}
          points={points}
          {...trendStatus}
          onChangeType={(type) => this.bloc.requestUpdateIncomeTrendLabelType(type)}
        />
      </CaptureView>
    );
  }

  /**
   * The filter bar stands outside the scroll view and stays in place while the cards move.
   */
  override renderContent(): ReactNode {
    return (
      <View style={KIVStyles.flex1}>
        {this._renderFilterView()}
        <KivScrollView style={KIVStyles.flex1} showsVerticalScrollIndicator={false}>
          {this._renderContentView()}
        </KivScrollView>
      </View>
    );
  }
}
