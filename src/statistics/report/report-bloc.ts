import { subYears } from "date-fns";
import { Subject, switchMap } from "rxjs";
import type { Filters } from "@/base-ui/widgets/filter/filters";
import { BaseLoadingState } from "@/bloc/base-loading-state";
import { Bloc, BlocEvent, type EventHandler } from "@/bloc/bloc";
import { KIVError } from "@/common-base-module/errors";
import { ClinicAgent } from "@/user-center/clinic-agent";
import { userCenter } from "@/user-center/user-center";
import { type ClinicRow, type StatClinic, wholeChain } from "../filter/clinic-filter-view";
import { queryOf, StatFilter } from "../filter/stat-filter";

export type ReportQuery = Omit<ReturnType<typeof queryOf>, "timeRange"> & {
  beginDate: Date;
  endDate: Date;
  /** empty: the whole chain */
  clinicId: string;
};

export class ReportState<R> extends BaseLoadingState {
  override loading = true;
  /** stays while another one loads, or fails to */
  report: R | undefined;

  constructor(
    /** The choice, not its days: "today" is another day tomorrow. */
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

/** Loads a report, and loads it again for each period, rule or clinic that the reader chooses. */
export abstract class ReportBloc<R> extends Bloc<ReportState<R>> {
  private readonly _loadDataTrigger = new Subject<ReportQuery>();

  constructor(readonly filters = new StatFilter()) {
    super();
    this._loadDataTrigger
      // a newer question drops the answer to an older one
      .pipe(switchMap((query) => this.load(query).catch((error: unknown) => new KIVError(error))))
      .subscribe((result) => this.show(result))
      .addToDisposableBag(this);
    this.requestReload();
  }

  protected abstract load(query: ReportQuery): Promise<R>;

  /** What the report itself can be narrowed to, where the service tells it. */
  protected loadChoices(_beginDate: Date, _endDate: Date): Promise<{ clinics?: ClinicRow[] } | undefined> {
    return Promise.resolve(undefined);
  }

  /** Those that the head office can choose from. The period may be chosen afterwards, so the whole past year counts. */
  readonly loadClinics = async (): Promise<ClinicRow[]> => {
    const now = new Date();
    const { clinics = [] } = (await this.loadChoices(subYears(now, 1), now).catchIgnore()) ?? {};
    return clinics.length > 0 ? clinics : ClinicAgent.getChainClinics();
  };

  override initialState(): ReportState<R> {
    const { isChainAdminClinic, clinicId: id = "", displayName: name = "" } = userCenter.clinic ?? {};
    return new ReportState(this.filters.getSelection(), isChainAdminClinic ? wholeChain : { id, name });
  }

  override createEventHandlers(): Map<typeof BlocEvent, EventHandler<ReportState<R>>> {
    return new Map<any, EventHandler<ReportState<R>>>([[_EventLoad, this._mapEventLoad]]);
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

  private _mapEventLoad({ change }: _EventLoad): void {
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
