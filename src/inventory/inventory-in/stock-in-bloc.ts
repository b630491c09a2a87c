import { Bloc } from "@/bloc/bloc";

/** Has one state that is changed in place, and emits copies of it. `actionEvent` registers the event handlers. */
export abstract class StockInBloc<S extends object> extends Bloc<S> {
  protected abstract readonly innerState: S;

  override initialState(): S {
    return Object.assign(Object.create(Object.getPrototypeOf(this.innerState)), this.innerState);
  }

  protected update(): void {
    this.emitState(this.initialState());
  }
}
