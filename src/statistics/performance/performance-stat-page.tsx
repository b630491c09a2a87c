import { View } from "@host";
import { type ComponentType, createElement, type ReactNode } from "react";
import { BasePage } from "@/base-ui/pages/base-page";
import { BaseBlocNetworkView } from "@/base-ui/pages/network-view";
import { KIVEmptyView } from "@/base-ui/views/empty-view";
import { BlocHelper } from "@/bloc/bloc-helper";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { StatSummaryCardType } from "../data/stat-codes";
import { StatFilter } from "../filter/stat-filter";
import { StatFilterView } from "../filter/stat-filter-view";
import type { ReportBloc } from "../report/report-bloc";
import {
  PerformanceStatChargeViewBloc,
  PerformanceStatDispensingViewBloc,
  PerformanceStatDoctorViewBloc,
  PerformanceStatTreatmentViewBloc,
} from "./performance-blocs";
import {
  PerformanceStatChargeView,
  PerformanceStatDispensingView,
  PerformanceStatDoctorView,
  PerformanceStatTreatmentView,
} from "./performance-views";

interface DailyReport<R extends object = any> {
  title: string;
  Bloc: new (filters: StatFilter) => ReportBloc<R>;
  view: ComponentType<R>;
  canRegistration?: boolean;
}

const { chargeDailyReport, dispensingDailyReport, treatmentAndPhysiotherapy, outpatientDailyReport } =
  StatSummaryCardType;

const dailyReports = new Map<string | undefined, DailyReport>([
  [
    chargeDailyReport,
    { title: "收银日报", Bloc: PerformanceStatChargeViewBloc, view: PerformanceStatChargeView, canRegistration: true },
  ],
  [
    dispensingDailyReport,
    { title: "发药日报", Bloc: PerformanceStatDispensingViewBloc, view: PerformanceStatDispensingView },
  ],
  [
    treatmentAndPhysiotherapy,
    { title: "治疗理疗日报", Bloc: PerformanceStatTreatmentViewBloc, view: PerformanceStatTreatmentView },
  ],
  [outpatientDailyReport, { title: "门诊日报", Bloc: PerformanceStatDoctorViewBloc, view: PerformanceStatDoctorView }],
]);

/** The report below the filter bar. The bar stays visible while it loads or after an error. */
class DailyReportView extends BaseBlocNetworkView<
  ReportBloc<object>,
  { bloc: ReportBloc<object>; view: ComponentType }
> {
  override bloc = this.props.bloc;

  override componentDidMount(): void {
    super.componentDidMount();
    BlocHelper.connectLoadingStatus(this.bloc, this);
  }

  override reloadData(): void {
    this.bloc.requestReload();
  }

  override renderContent(): ReactNode {
    const { report } = this.bloc.currentState;
    return report && createElement(this.props.view, report);
  }
}

/** The report on one kind of the employee's own work, first for `date`. */
export class PerformanceStatPage extends BasePage<{ type?: string | undefined; date?: Date | undefined }> {
  private readonly kind = dailyReports.get(this.props.type);
  /** is disposed with the view below */
  private readonly reportBloc =
    this.kind &&
    new this.kind.Bloc(new StatFilter({ canRegistration: !!this.kind.canRegistration, date: this.props.date }));

  override getAppBarTitle(): string {
    return this.kind?.title ?? "业绩分析";
  }
  override getAppBarBottomLine(): boolean {
    return false;
  }
  override getBottomSafeAreaColor(): string {
    return Colors.prescriptionBg;
  }

  override renderContent(): ReactNode {
    const { kind, reportBloc: bloc } = this;
    if (!kind || !bloc) return <KIVEmptyView tips="暂无数据" />;
    return (
      <View style={KIVStyles.flex1}>
        <View style={KIVStyles.bottomLine}>
          <StatFilterView filters={bloc.filters} onChange={(selection) => bloc.requestUpdateFilter(selection)} />
        </View>
        <DailyReportView bloc={bloc} view={kind.view} />
      </View>
    );
  }
}
