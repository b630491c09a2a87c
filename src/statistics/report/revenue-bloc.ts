import { IncomeTrendStatType, type TrendPoint, trendPoints, trendQuery } from "../data/income-trend";
import { StatisticsAgent } from "../data/statistics-agent";
import type { StatClinic } from "../filter/clinic-filter-view";
import type { StatFilter } from "../filter/stat-filter";
import { ReportBloc, type ReportQuery } from "./report-bloc";

/** A trend has a range of its own, whatever the period of the report above it. */
export class IncomeTrendBloc extends ReportBloc<TrendPoint[]> {
  incomeTrendLabelType = IncomeTrendStatType.recentMonth;

  requestUpdateIncomeTrendLabelType(type: IncomeTrendStatType): void {
    this.incomeTrendLabelType = type;
    this.requestReload();
  }

  protected override async load({ clinicId }: ReportQuery): Promise<TrendPoint[]> {
    const type = this.incomeTrendLabelType;
    return trendPoints(type, await StatisticsAgent.getRevenuesStatDetail({ clinicId, ...trendQuery(type) }));
  }
}

/** A report on income, with the trend of the same clinic. */
export abstract class RevenueBloc<R> extends ReportBloc<R> {
  readonly trend = new IncomeTrendBloc();

  constructor(filters: StatFilter) {
    super(filters);
    this.addDisposable(this.trend);
  }

  /** One tap mends what has failed together. */
  override requestReload(): void {
    super.requestReload();
    // the first load starts before there is a trend
    if (this.trend?.currentState.loadError) this.trend.requestReload();
  }

  override requestUpdateSelectClinic(clinic: StatClinic): void {
    super.requestUpdateSelectClinic(clinic);
    this.trend.requestUpdateSelectClinic(clinic);
  }
}
