import { Subject, switchMap } from "rxjs";
import { clinicSharedPreferences } from "@/base-business/preferences";
import { BaseLoadingState } from "@/bloc/base-loading-state";
import { actionEvent, Bloc, BlocEvent } from "@/bloc/bloc";
import { newsOf } from "@/bloc/page-news";
import { KIVError } from "@/common-base-module/errors";
import { userCenter } from "@/user-center/user-center";
import { loadSummaryFigures, type SummaryFigures } from "./summary-figures";

export const KEmployeeBaseSummary = "employeeBaseSummary";

export class State extends BaseLoadingState {
  figures: SummaryFigures | undefined;

  clone(): State {
    return Object.assign(new State(), this);
  }
}

class _EventInit extends BlocEvent {}
class _EventReload extends BlocEvent {}

/** Shows the stored figures of the last time until today's are loaded. */
export class StatisticsSummaryPageBloc extends Bloc<State> {
  private readonly innerState = new State();
  private readonly _loadAllStatSummaryDetailTrigger = new Subject<void>();

  constructor() {
    super();
    void this.dispatch(new _EventInit());
  }

  override initialState(): State {
    return this.innerState.clone();
  }

  requestReload(): void {
    void this.dispatch(new _EventReload());
  }

  getLocalSummaryInfo(): void {
    try {
      this.innerState.figures =
        JSON.parse(clinicSharedPreferences.getString(KEmployeeBaseSummary) ?? "null") ?? undefined;
    } catch {
      // damaged figures are ignored, and nothing is shown until the first load
    }
  }

  setLocalSummaryInfo(): void {
    clinicSharedPreferences.setString(KEmployeeBaseSummary, JSON.stringify(this.innerState.figures));
  }

  @actionEvent(_EventInit)
  protected async _mapEventInit(): Promise<void> {
    this.getLocalSummaryInfo();
    this._loadAllStatSummaryDetailTrigger
      .pipe(switchMap(() => this.load().catch((error: unknown) => new KIVError(error))))
      .subscribe((result) => this.show(result))
      .addToDisposableBag(this);
    newsOf(userCenter.sUpdatedUserCenterObserver)
      .subscribe(() => this.reload())
      .addToDisposableBag(this);
    this.reload();
  }

  @actionEvent(_EventReload)
  protected async _mapEventReload(): Promise<void> {
    this.reload();
  }

  private reload(): void {
    this.innerState.startLoading();
    this.emitState(this.innerState.clone());
    this._loadAllStatSummaryDetailTrigger.next();
  }

  private async load(): Promise<SummaryFigures> {
    const { clinic, employee } = userCenter;
    return loadSummaryFigures(clinic!, employee!.id!);
  }

  private show(result: SummaryFigures | KIVError): void {
    if (result instanceof KIVError) this.innerState.setLoadingError(result.detailError);
    else {
      this.innerState.stopLoading();
      this.innerState.figures = result;
      this.setLocalSummaryInfo();
    }
    this.emitState(this.innerState.clone());
  }
}
