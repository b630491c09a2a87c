import { View } from "@host";
import type { ReactNode } from "react";
import { BaseBlocPage } from "@/base-ui/pages/base-page";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { TotalAmount } from "@/base-ui/views/total-amount";
import { StatisticsTimeFilterView } from "@/base-ui/widgets/filter/statistics-time-filter-view";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { userCenter } from "@/user-center/user-center";
import { ClinicFilterView } from "../filter/clinic-filter-view";
import { queryOf } from "../filter/stat-filter";
import { IncomeTrendCard } from "../views/income-trend-card";
import { StatCard } from "../views/stat-card";
import { IncomeBreakdown } from "./income-breakdown";
import { StatisticsPageBloc } from "./statistics-page-bloc";

/** What the clinic, or the whole chain, has earned. */
export class StatisticsPage extends BaseBlocPage<StatisticsPageBloc> {
  override bloc = new StatisticsPageBloc();

  override getAppBarTitle(): string {
    return "统计";
  }
  override getAppBarBottomLine(): boolean {
    return false;
  }

  override getBottomSafeAreaColor(): string {
    return Colors.window_bg;
  }

  private _renderNavigationBar(): ReactNode {
    return (
      <View style={{ ...KIVStyles.rowAlignCenterSpaceBetween, ...KIVStyles.bottomLine, backgroundColor: Colors.white }}>
        <StatisticsTimeFilterView
          filters={this.bloc.filters}
          onChange={(selection) => this.bloc.requestUpdateFilter(selection)}
        />
        <View style={{ flexShrink: 1, paddingRight: Sizes.listHorizontalMargin }}>
          {userCenter.clinic?.isChainAdminClinic ? (
            <ClinicFilterView onChange={(clinic) => this.bloc.requestUpdateSelectClinic(clinic)} />
          ) : (
            <KivText style={TextStyles.t14NT2} numberOfLines={1}>
              {this.bloc.currentState.currentClinic.name}
            </KivText>
          )}
        </View>
      </View>
    );
  }

  override renderContent(): ReactNode {
    const state = this.bloc.currentState;
    const { statSummaryData, filter, loadingStatSummary, loadingStatSummaryError } = state;
    return (
      <View style={KIVStyles.flex1}>
        {this._renderNavigationBar()}
        <KivScrollView style={KIVStyles.flex1} showsVerticalScrollIndicator={false}>
          <View style={{ padding: Sizes.dp8, gap: Sizes.dp8 }}>
            <StatCard
              title="总收入"
              loading={loadingStatSummary}
              error={loadingStatSummaryError}
              onRetry={() => this.bloc.requestReload()}
            >
              {statSummaryData && (
                <>
                  <View style={{ ...KIVStyles.rowAlignCenterSpaceBetween, paddingTop: Sizes.dp12 }}>
                    <TotalAmount amount={statSummaryData.totalAmount ?? 0} />
                    <KivText style={TextStyles.t14NT3}>
                      {queryOf(filter).isIncludeReg ? "含挂号费" : "不含挂号费"}
                    </KivText>
                  </View>
                  <IncomeBreakdown state={state} />
                </>
              )}
            </StatCard>
            <IncomeTrendCard
              type={state.incomeTrendLabelType}
              points={state.statDailyRevenueList}
              loading={state.loadingIncomeTrend}
              error={state.loadingIncomeTrendError}
              onChangeType={(type) => this.bloc.requestUpdateIncomeTrendType(type)}
            />
          </View>
        </KivScrollView>
      </View>
    );
  }
}
