/*
 * Holds the state of the member search and turns typed text into requests. Requests from the page
 * become events; a typed keyword is stored at once and passes through `typed`, which waits for a
 * pause, into `search`, which asks the service. A reload enters `search` directly, and a selected
 * row closes the page.
 */
import { catchError, debounceTime, defer, distinctUntilChanged, map, of, Subject, switchMap } from "rxjs";
import { closePageOf } from "@/base-ui/navigator/close-page-of";
import { actionEvent, Bloc, BlocEvent } from "@/bloc/bloc";
import { ChargeAgent } from "../data/charge-agent";
import type { ClinicMemberRow } from "../data/payment/patient-cards";

export interface State {
  keyword: string;
  searching: boolean;
  searchError?: unknown;
  clinicMemberList: readonly ClinicMemberRow[];
}

/** Fewer digits aren't searched for. */
export const leastDigits = 4;

class _EventSearch extends BlocEvent {
  constructor(readonly keyword: string) {
    super();
  }
}
class _EventReload extends BlocEvent {}
class _EventSelectItem extends BlocEvent {
  constructor(readonly data: ClinicMemberRow) {
    super();
  }
}

export class ClinicMemberSearchPageBloc extends Bloc<State> {
  /**
   * Two streams, because a reload repeats the same keyword, which the filter on `typed` would
   * drop.
   */
  private readonly typed = new Subject<string>();
  private readonly search = new Subject<string>();

  constructor() {
    super();
    // Typing 1, 2, 3, 4 quickly sends just "1234". Adding a digit and removing it within 300 ms
    // sends nothing new.
    this.typed
      .pipe(debounceTime(300), distinctUntilChanged())
      .subscribe((keyword) => this.search.next(keyword))
      .addToDisposableBag(this);
    // `switchMap` drops the answer to an earlier keyword once a newer one arrives, so late results
    // can't overwrite newer ones.
    this.search
      .pipe(
        switchMap((keyword) => {
          // A short keyword also ends a running search and clears the list.
          if (keyword.length < leastDigits) return of({ clinicMemberList: [] });
          this.emitState({ ...this.currentState, searching: true, searchError: undefined });
          // `defer` turns an exception thrown by the call itself into a stream error. Catching it
          // inside `switchMap` keeps the outer stream alive, so a later search or reload still
          // works.
          return defer(() => ChargeAgent.searchClinicMembersByPhone(keyword)).pipe(
            map((clinicMemberList) => ({ clinicMemberList })),
            catchError((searchError: unknown) => of({ clinicMemberList: [], searchError })),
          );
        }),
      )
      .subscribe((found) =>
        this.emitState({ ...this.currentState, searchError: undefined, ...found, searching: false }),
      )
      .addToDisposableBag(this);
  }

  override initialState(): State {
    return { keyword: "", searching: false, clinicMemberList: [] };
  }

  /** `keyword` is a whole mobile number or its last four digits. */
  requestSearch(keyword: string): void {
    void this.dispatch(new _EventSearch(keyword));
  }
  requestReload(): void {
    void this.dispatch(new _EventReload());
  }
  requestSelectItem(data: ClinicMemberRow): void {
    void this.dispatch(new _EventSelectItem(data));
  }

  @actionEvent(_EventSearch)
  protected async _mapEventSearch({ keyword }: _EventSearch): Promise<void> {
    this.emitState({ ...this.currentState, keyword });
    this.typed.next(keyword);
  }

  @actionEvent(_EventReload)
  protected async _mapEventReload(): Promise<void> {
    this.search.next(this.currentState.keyword);
  }

  @actionEvent(_EventSelectItem)
  protected async _mapEventSelectItem({ data }: _EventSelectItem): Promise<void> {
    closePageOf(this, data);
  }
}
