/*
 * Runs searches for a page and publishes their progress. Both events end in the reload handler,
 * which marks the state as loading, emits it and fires `trigger`; the stream then calls the
 * subclass's `search` and stores the hits. `innerState` is changed in place, and what goes out is
 * a clone.
 */
import { catchError, defer, EMPTY, Subject, switchMap } from "rxjs";
import { BaseLoadingState } from "@/bloc/base-loading-state";
import { actionEvent, Bloc, BlocEvent } from "@/bloc/bloc";

export class LookupState<Hit> extends BaseLoadingState {
  keyword: string | undefined;
  /** After a failed search, the earlier results stay. */
  hitList: Hit[] = [];

  /**
   * The copy is shallow and shares `hitList`, so that array must be replaced, not changed.
   */
  clone(): LookupState<Hit> {
    return Object.assign(new LookupState<Hit>(), this);
  }
}

class _EventReloadDate extends BlocEvent {}
class _EventModifyKeyword extends BlocEvent {
  constructor(readonly keyword: string) {
    super();
  }
}

/**
 * Searches a catalogue of the service, first when it opens and then whenever the text changes. Late answers to older
 * searches are ignored.
 */
export abstract class LookupBloc<Hit> extends Bloc<LookupState<Hit>> {
  protected readonly innerState = new LookupState<Hit>();
  private readonly trigger = new Subject<void>();

  constructor(keyword: string | undefined) {
    super();
    const state = this.innerState;
    state.keyword = keyword;
    // `EMPTY` ends the failed search without a value, so the subscriber below doesn't touch
    // `hitList`.
    const failed = (error: unknown) => {
      state.setLoadingError(error);
      this.update();
      return EMPTY;
    };
    // The error is caught inside `switchMap`. Caught outside, the first failure would end the
    // whole stream and later triggers would do nothing.
    this.trigger
      .pipe(switchMap(() => defer(() => this.search(state.keyword)).pipe(catchError(failed))))
      .subscribe((hits) => {
        state.hitList = hits;
        state.stopLoading();
        this.update();
      })
      .addToDisposableBag(this);
    // A `Subject` doesn't replay, so the subscription must exist before the first trigger.
    void this.requestReload();
  }

  protected abstract search(keyword: string | undefined): Promise<Hit[]>;

  initialState(): LookupState<Hit> {
    return this.innerState.clone();
  }

  requestReload(): Promise<void> {
    return this.dispatch(new _EventReloadDate());
  }
  requestModifyKeyword(keyword: string): Promise<void> {
    return this.dispatch(new _EventModifyKeyword(keyword));
  }

  @actionEvent(_EventModifyKeyword)
  protected _mapEventModifyKeyword({ keyword }: _EventModifyKeyword): void {
    this.innerState.keyword = keyword.trim();
    this._mapEventReloadDate();
  }

  @actionEvent(_EventReloadDate)
  protected _mapEventReloadDate(): void {
    this.innerState.startLoading();
    this.update();
    this.trigger.next();
  }

  private update(): void {
    this.emitState(this.innerState.clone());
  }
}
