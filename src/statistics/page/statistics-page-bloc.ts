import { type Observable, Subject, switchMap } from "rxjs";
import type { Filters } from "@/base-ui/widgets/filter/filters";
import { Bloc, BlocEvent, type EventHandler } from "@/bloc/bloc";
import { KIVError } from "@/common-base-module/errors";
import { userCenter } from "@/user-center/user-center";
import { IncomeTrendStatType, type TrendPoint, trendPoints, trendQuery } from "../data/income-trend";
import type { BillingPerformance, StatSummaryData } from "../data/revenue-records";
import { StatisticsAgent } from "../data/statistics-agent";
import { type StatClinic, wholeChain } from "../filter/clinic-filter-view";
import { queryOf, StatFilter } from "../filter/stat-filter";

export interface State {
  currentClinic: StatClinic;
  /** The choice, not its days: "today" is another day tomorrow. */
  filter: Filters;
  statSummaryData?: StatSummaryData | undefined;
  achievement?: BillingPerformance | undefined;
  loadingStatSummary: boolean;
  loadingStatSummaryError?: unknown;
  statDailyRevenueList: readonly TrendPoint[];
  incomeTrendLabelType: IncomeTrendStatType;
  loadingIncomeTrend: boolean;
  loadingIncomeTrendError?: unknown;
}

class _EventInit extends BlocEvent {}
class _EventUpdateFilter extends BlocEvent {
  constructor(readonly filter: Filters) {
    super();
  }
}
class _EventUpdateIncomeTrendType extends BlocEvent {
  constructor(readonly type: IncomeTrendStatType) {
    super();
  }
}
class _EventUpdateSelectClinic extends BlocEvent {
  constructor(readonly clinic: StatClinic) {
    super();
  }
}

export class StatisticsPageBloc extends Bloc<State> {
  readonly filters = new StatFilter({ canRegistration: true });
  private readonly _refreshStatSummaryTrigger = new Subject<void>();
  private readonly _refreshIncomeTrendTrigger = new Subject<void>();

  constructor() {
    super();
    // a newer question drops the answer to an older one
    const follow = <T>(
      trigger: Observable<void>,
      load: () => Promise<T>,
      show: (result: T | KIVError) => Partial<State>,
    ) =>
      trigger
        .pipe(switchMap(() => load().catch((error: unknown) => new KIVError(error))))
        .subscribe((result) => this.emitState({ ...this.currentState, ...show(result) }))
        .addToDisposableBag(this);
    follow(
      this._refreshStatSummaryTrigger,
      () => this.loadSummary(),
      (result) => ({
        loadingStatSummary: false,
        ...(result instanceof KIVError ? { loadingStatSummaryError: result.detailError } : result),
      }),
    );
    follow(
      this._refreshIncomeTrendTrigger,
      () => this.loadTrend(),
      (result) => ({
        loadingIncomeTrend: false,
        ...(result instanceof KIVError ? { loadingIncomeTrendError: result.detailError } : result),
      }),
    );
    void this.dispatch(new _EventInit());
  }

  override initialState(): State {
    const { clinic } = userCenter;
    return {
      currentClinic: clinic?.isChainAdminClinic
        ? wholeChain
        : { id: clinic?.clinicId ?? "", name: clinic?.displayName ?? "" },
      filter: this.filters.getSelection(),
      loadingStatSummary: true,
      statDailyRevenueList: [],
      incomeTrendLabelType: IncomeTrendStatType.recentMonth,
      loadingIncomeTrend: true,
    };
  }

  override createEventHandlers(): Map<typeof BlocEvent, EventHandler<State>> {
    return new Map<any, EventHandler<State>>([
      [_EventInit, this._mapEventInit],
      [_EventUpdateFilter, this._mapEventUpdateFilter],
      [_EventUpdateIncomeTrendType, this._mapEventUpdateIncomeTrendType],
      [_EventUpdateSelectClinic, this._mapEventUpdateSelectClinic],
    ]);
  }

  requestUpdateFilter(filter: Filters): void {
    void this.dispatch(new _EventUpdateFilter(filter));
  }
  requestUpdateIncomeTrendType(type: IncomeTrendStatType): void {
    void this.dispatch(new _EventUpdateIncomeTrendType(type));
  }
  requestUpdateSelectClinic(clinic: StatClinic): void {
    void this.dispatch(new _EventUpdateSelectClinic(clinic));
  }
  requestReload(): void {
    void this.dispatch(new _EventInit());
  }

  private async _mapEventInit(): Promise<void> {
    this.refreshSummary();
    this.refreshTrend();
  }

  private async _mapEventUpdateFilter({ filter }: _EventUpdateFilter): Promise<void> {
    this.refreshSummary({ filter });
  }

  private async _mapEventUpdateIncomeTrendType({ type }: _EventUpdateIncomeTrendType): Promise<void> {
    this.refreshTrend({ incomeTrendLabelType: type });
  }

  private async _mapEventUpdateSelectClinic({ clinic }: _EventUpdateSelectClinic): Promise<void> {
    this.refreshSummary({ currentClinic: clinic });
    this.refreshTrend();
  }

  private refreshSummary(change: Partial<State> = {}): void {
    const loading = { loadingStatSummary: true, loadingStatSummaryError: undefined };
    this.emitState({ ...this.currentState, ...change, ...loading });
    this._refreshStatSummaryTrigger.next();
  }

  private refreshTrend(change: Partial<State> = {}): void {
    const loading = { loadingIncomeTrend: true, loadingIncomeTrendError: undefined };
    this.emitState({ ...this.currentState, ...change, ...loading });
    this._refreshIncomeTrendTrigger.next();
  }

  private async loadSummary(): Promise<Partial<State>> {
    const { currentClinic, filter } = this.currentState;
    const { timeRange, isIncludeReg } = queryOf(filter);
    const clinicId = currentClinic.id;
    const { start: beginDate = new Date(), end: endDate = new Date() } = timeRange ?? {};
    const includeReg = isIncludeReg ? 1 : 0;
    const [achievement, statSummaryData] = await Promise.all([
      StatisticsAgent.queryStatAchievementChargeAll({ beginDate, endDate, clinicId, includeReg }),
      StatisticsAgent.getStatSummaryData(beginDate, endDate, clinicId, isIncludeReg),
    ]);
    return { achievement, statSummaryData };
  }

  private async loadTrend(): Promise<Partial<State>> {
    const { currentClinic, incomeTrendLabelType: type } = this.currentState;
    const rows = await StatisticsAgent.getRevenuesStatDetail({ clinicId: currentClinic.id, ...trendQuery(type) });
    return { statDailyRevenueList: trendPoints(type, rows) };
  }
}
