import { actionEvent, Bloc, BlocEvent } from "./bloc";

interface Cloneable<S> {
  clone(): S;
}

/** A BLoC whose handlers change `innerState` in place and publish copies of it. */
export abstract class WorkingStateBloc<S extends Cloneable<S>> extends Bloc<S> {
  protected abstract readonly innerState: S;

  override initialState(): S {
    return this.innerState;
  }

  /** Publishes a copy of `innerState`, with these changes. */
  protected update(changes: Partial<S> = {}): void {
    this.emitState(Object.assign(this.innerState, changes).clone());
  }
}

class _EventUpdate extends BlocEvent {}

/**
 * A `WorkingStateBloc` whose `update()` publishes by an event of its own: after the handler that called it, with all of
 * that handler's changes.
 */
export abstract class DeferredUpdateBloc<S extends Cloneable<S>> extends WorkingStateBloc<S> {
  override initialState(): S {
    return this.innerState.clone();
  }

  override update(): void {
    void this.dispatch(new _EventUpdate());
  }

  @actionEvent(_EventUpdate)
  protected async *_mapEventUpdate(): AsyncIterable<S> {
    yield this.innerState.clone();
  }
}
