import { IncomeTrendStatType, type TrendPoint, trendPoints, trendQuery } from "../data/income-trend";
import { StatisticsAgent } from "../data/statistics-agent";
import type { StatClinic } from "../filter/clinic-filter-view";
import type { StatFilter } from "../filter/stat-filter";
import { ReportBloc, type ReportQuery } from "./report-bloc";

/** The trend of the income. Its period doesn't depend on that of the report. */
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

/** A report on income with its trend. */
export abstract class RevenueBloc<R> extends ReportBloc<R> {
  readonly trend: IncomeTrendBloc;

  constructor(filters: StatFilter, clinic?: StatClinic) {
    super(filters, clinic);
    this.trend = new IncomeTrendBloc(undefined, clinic);
    this.addDisposable(this.trend);
  }

  /** Loads the report again, and also the trend if it has failed. */
  override requestReload(): void {
    super.requestReload();
    // undefined during the first load, which starts in the base's constructor
    if (this.trend?.currentState.loadError) this.trend.requestReload();
  }

  override requestUpdateSelectClinic(clinic: StatClinic): void {
    super.requestUpdateSelectClinic(clinic);
    this.trend.requestUpdateSelectClinic(clinic);
  }
}
