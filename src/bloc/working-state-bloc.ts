import { Bloc, BlocEvent, type EventHandler } from "./bloc";

interface Cloneable<S> {
  clone(): S;
}

/** A BLoC whose handlers change one working state in place, and publish copies of it. */
export abstract class WorkingStateBloc<S extends Cloneable<S>> extends Bloc<S> {
  protected abstract readonly innerState: S;

  override initialState(): S {
    return this.innerState;
  }

  /** None, where handlers are bound by `actionEvent`. */
  override createEventHandlers(): Map<any, EventHandler<S>> {
    return new Map();
  }

  /** Publishes what has been changed in place. */
  protected update(): void {
    this.emitState(this.innerState.clone());
  }
}

class _EventUpdate extends BlocEvent {}

/** The same with publishing as an event of its own: it comes after the step that asks for it, and shows all of it. */
export abstract class DeferredUpdateBloc<S extends Cloneable<S>> extends WorkingStateBloc<S> {
  override initialState(): S {
    return this.innerState.clone();
  }

  override createEventHandlers(): Map<any, EventHandler<S>> {
    return new Map([[_EventUpdate, this._mapEventUpdate]]);
  }

  override update(): void {
    void this.dispatch(new _EventUpdate());
  }

  private async *_mapEventUpdate(): AsyncIterable<S> {
    yield this.innerState.clone();
  }
}
