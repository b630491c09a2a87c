import { subYears } from "date-fns";
import { Subject, switchMap } from "rxjs";
import type { Filters } from "@/base-ui/widgets/filter/filters";
import { BaseLoadingState } from "@/bloc/base-loading-state";
import { actionEvent, Bloc, BlocEvent } from "@/bloc/bloc";
import { newsOf } from "@/bloc/page-news";
import { KIVError } from "@/common-base-module/errors";
import { ClinicAgent } from "@/user-center/clinic-agent";
import { userCenter } from "@/user-center/user-center";
import { type ClinicRow, type StatClinic, wholeChain } from "../filter/clinic-filter-view";
import { queryOf, StatFilter, type StatFilterOptions } from "../filter/stat-filter";

export type ReportQuery = Omit<ReturnType<typeof queryOf>, "timeRange"> & {
  beginDate: Date;
  endDate: Date;
  /** empty: the whole chain */
  clinicId: string;
};

/** What a report shows first. */
export interface ReportStart extends Pick<StatFilterOptions, "date" | "period"> {
  /** the whole chain for a head office, if it isn't given */
  clinic?: StatClinic | undefined;
}

export class ReportState<R> extends BaseLoadingState {
  override loading = true;
  /** stays while the next one is loading, and after an error */
  report: R | undefined;

  constructor(
    /** The selected filters, not their dates, because "today" has to be another day tomorrow. */
    public filter: Filters,
    public currentClinic: StatClinic,
  ) {
    super();
  }

  get paramOptions(): ReportQuery {
    const { timeRange, ...options } = queryOf(this.filter);
    const { start: beginDate = new Date(), end: endDate = new Date() } = timeRange ?? {};
    return { ...options, beginDate, endDate, clinicId: this.currentClinic.id };
  }

  clone(): ReportState<R> {
    return Object.assign(new ReportState<R>(this.filter, this.currentClinic), this);
  }
}

class _EventLoad extends BlocEvent {
  constructor(readonly change: { filter?: Filters; currentClinic?: StatClinic } = {}) {
    super();
  }
}

/** Loads a report, and loads it again when the period, the rules or the clinic change. */
export abstract class ReportBloc<R> extends Bloc<ReportState<R>> {
  private readonly _loadDataTrigger = new Subject<ReportQuery>();

  constructor(
    readonly filters = new StatFilter(),
    private readonly firstClinic?: StatClinic,
  ) {
    super();
    this._loadDataTrigger
      // ignores the answers to earlier requests
      .pipe(switchMap((query) => this.load(query).catch((error: unknown) => new KIVError(error))))
      .subscribe((result) => this.show(result))
      .addToDisposableBag(this);
    // the figures grow all day, and a phone that has slept until morning would call yesterday's today's
    newsOf()
      .subscribe(() => this.requestReload())
      .addToDisposableBag(this);
    this.requestReload();
  }

  protected abstract load(query: ReportQuery): Promise<R>;

  /** Loads the clinics for which this report is available, if the service offers that. */
  protected loadChoices(_beginDate: Date, _endDate: Date): Promise<{ clinics?: ClinicRow[] } | undefined> {
    return Promise.resolve(undefined);
  }

  /**
   * The clinics from which a head office can choose. Those of the whole past year are loaded, because the period may
   * change later.
   */
  readonly loadClinics = async (): Promise<ClinicRow[]> => {
    const now = new Date();
    const { clinics = [] } = (await this.loadChoices(subYears(now, 1), now).catchIgnore()) ?? {};
    return clinics.length > 0 ? clinics : ClinicAgent.getChainClinics();
  };

  override initialState(): ReportState<R> {
    const { isChainAdminClinic, clinicId: id = "", displayName: name = "" } = userCenter.clinic ?? {};
    const usual = isChainAdminClinic ? wholeChain : { id, name };
    return new ReportState(this.filters.getSelection(), this.firstClinic ?? usual);
  }

  requestUpdateFilter(filter: Filters): void {
    this.filters.remember(filter);
    void this.dispatch(new _EventLoad({ filter }));
  }

  requestUpdateSelectClinic(currentClinic: StatClinic): void {
    void this.dispatch(new _EventLoad({ currentClinic }));
  }

  requestReload(): void {
    void this.dispatch(new _EventLoad());
  }

  @actionEvent(_EventLoad)
  protected _mapEventLoad({ change }: _EventLoad): void {
    const state = Object.assign(this.currentState.clone(), change);
    state.startLoading();
    this.emitState(state);
    this._loadDataTrigger.next(state.paramOptions);
  }

  private show(result: R | KIVError): void {
    const state = this.currentState.clone();
    if (result instanceof KIVError) state.setLoadingError(result.detailError);
    else {
      state.stopLoading();
      state.report = result;
    }
    this.emitState(state);
  }
}
