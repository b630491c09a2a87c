import { View } from "@host";
import type { ReactNode } from "react";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { BaseBlocPage } from "@/base-ui/pages/base-page";
import { latePage } from "@/base-ui/pages/late-page";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { URLProtocols } from "@/url-dispatcher/url-protocols";
import { StatisticsUtils } from "../filter/statistics-utils";
import { IncomeTrendView } from "../report/income-trend-view";
import type { ReportStart } from "../report/report-bloc";
import { ReportFilterBar } from "../report/report-filter-bar";
import { CardLink, StatCard } from "../views/stat-card";
import { TotalLine } from "../views/total-line";
import { IncomeBreakdown } from "./income-breakdown";
import { StatisticsPageBloc } from "./statistics-page-bloc";

/** The income of the clinic or the whole chain. */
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

  /** Opens the summary with the same period and clinic. */
  private openClinicSummary(): void {
    const { filter, currentClinic: clinic } = this.bloc.currentState;
    const start: ReportStart = { period: filter.filters[0]?.getCurrentItems()[0], clinic };
    const load = () => import("../clinic-summary/stat-manager-clinic-summary-page");
    void KIVNavigator.navigateToPage(latePage(load, "StatManagerClinicSummaryPage", start), {
      routeName: URLProtocols.STAT_CLINIC_PERFORMANCE,
    });
  }

  override renderContent(): ReactNode {
    const { report, paramOptions, loading, loadError } = this.bloc.currentState;
    return (
      <View style={KIVStyles.flex1}>
        <ReportFilterBar bloc={this.bloc} />
        <KivScrollView style={KIVStyles.flex1} showsVerticalScrollIndicator={false}>
          <View style={{ padding: Sizes.dp8, gap: Sizes.dp8 }}>
            <StatCard
              title="总收入"
              tools={
                StatisticsUtils.containClinicSummary() && (
                  <CardLink text="门店概况" onClick={() => this.openClinicSummary()} />
                )
              }
              loading={loading}
              error={loadError}
              onRetry={() => this.bloc.requestReload()}
            >
              {report?.statSummaryData && (
                <>
                  <TotalLine
                    amount={report.statSummaryData.totalAmount}
                    isIncludeReg={paramOptions.isIncludeReg}
                    feeName={report.registrationFeeStr}
                  />
                  <IncomeBreakdown {...report} clinicId={paramOptions.clinicId} />
                </>
              )}
            </StatCard>
            <IncomeTrendView bloc={this.bloc.trend} />
          </View>
        </KivScrollView>
      </View>
    );
  }
}
