import { Bloc, type EventHandler } from "@/bloc/bloc";

/** Keeps one working state and publishes copies of it. Handlers are bound by `actionEvent`. */
export abstract class StockInBloc<S extends object> extends Bloc<S> {
  protected abstract readonly innerState: S;

  override initialState(): S {
    return Object.assign(Object.create(Object.getPrototypeOf(this.innerState)), this.innerState);
  }

  override createEventHandlers(): Map<any, EventHandler<S>> {
    return new Map();
  }

  protected update(): void {
    this.emitState(this.initialState());
  }
}
