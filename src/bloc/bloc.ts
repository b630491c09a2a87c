import { type Context, createContext } from "react";
import { type Observable, Subject } from "rxjs";
import {
  Disposable,
  type DisposableBag,
  type DisposableLike,
  DisposableTracker,
} from "@/common-base-module/disposable";
import { LogUtils } from "@/common-base-module/log";
import { userSteps } from "@/common-base-module/user-steps";

/** The base of all events: a class for each action, its fields the action's arguments. */
export class BlocEvent {}

type EventClass<E extends BlocEvent = BlocEvent> = abstract new (...args: any[]) => E;

/** Yields the states to publish. A handler that only changes the working state and calls `update()` may be plain async. */
export type EventHandler<S> = (event: any) => AsyncIterable<S> | Promise<void> | void;

/** Every BLoC that has not been disposed: what outlives its page is found here. */
export const sAllBloc = new Set<Bloc>();

const HANDLER_NAME = "__EventHandleName";

/** Binds a handler method to an event class that `createEventHandlers()` doesn't list. */
export function actionEvent<E extends BlocEvent>(eventClass: EventClass<E>) {
  return <M extends (event: E) => any>(_prototype: object, name: string, _method: TypedPropertyDescriptor<M>): void => {
    Object.defineProperty(eventClass, HANDLER_NAME, { value: name, configurable: true });
  };
}

const contexts = new WeakMap<object, Context<any>>();

/**
 * Holds a page's data and logic: events in, states out. The constructor calls no overridable member, since a subclass's
 * fields are set only after it; the subclass dispatches its first event itself.
 */
export abstract class Bloc<S = any> extends Disposable implements DisposableBag {
  /**
   * true: an event waits until the former one's handler has ended. A handler then never awaits a dispatch to its own
   * BLoC, and shows its progress by yielding, since `update()` would wait for it too.
   */
  protected oneAtATime = false;

  private readonly bag = new DisposableTracker();
  private readonly states = new Subject<S>();
  private published: { state: S } | undefined;
  private handlers: Map<EventClass | string, EventHandler<S>> | undefined;
  private lastEvent: Promise<void> = Promise.resolve();

  constructor() {
    super();
    this.bag.addDisposable(this.states);
    sAllBloc.add(this);
  }

  /** Each BLoC class has a channel of its own, so that two BLoCs of a page don't hide each other. */
  static get Context(): Context<any> {
    let context = contexts.get(this);
    if (!context) {
      context = createContext<any>(undefined);
      contexts.set(this, context);
    }
    return context;
  }

  static fromContext<B>(this: abstract new (...args: any[]) => B, context: unknown): B {
    return context as B;
  }

  abstract initialState(): S;

  /** keys are event classes or their names */
  abstract createEventHandlers(): Map<EventClass | string, EventHandler<S>>;

  get currentState(): S {
    this.published ??= { state: this.initialState() };
    return this.published.state;
  }

  get state(): Observable<S> {
    return this.states;
  }

  /** whether anybody follows its states, as the views do that draw them */
  get isObserved(): boolean {
    return this.states.observed;
  }

  /**
   * Resolves when the event's handler has ended; a failing handler is logged, and told to the user whose tap began it. Handlers start in the order of dispatch,
   * in the next microtask: an event dispatched by a constructor finds the whole object made. What was dispatched before
   * `dispose()` is still handled, a draft that a closing page saves for instance.
   */
  async dispatch(event: BlocEvent): Promise<void> {
    if (this.isDisposed) return;
    const isUserStep = userSteps.isUnderWay();
    await undefined;
    if (!this.oneAtATime) return this.handle(event, isUserStep);
    this.lastEvent = this.lastEvent.then(() => this.handle(event, isUserStep));
    return this.lastEvent;
  }

  /** What the page behind it asks about on its way back: entered, and in no draft. */
  get hasUnsavedWork(): boolean {
    return false;
  }

  /** Publishes at once, past any waiting event. */
  emitState(state: S): void {
    if (this.isDisposed) return;
    this.published = { state };
    this.states.next(state);
  }

  addDisposable(item: DisposableLike): void {
    this.bag.addDisposable(item);
    // a handler that was waiting when the page closed
    if (this.isDisposed) this.bag.closeDisposables();
  }

  closeDisposables(): void {
    this.bag.closeDisposables();
  }

  override dispose(): void {
    super.dispose();
    this.closeDisposables();
    sAllBloc.delete(this);
  }

  private async handle(event: BlocEvent, isUserStep: boolean): Promise<void> {
    const name = event.constructor.name;
    try {
      const handler = this.handlerOf(event);
      if (!handler) {
        LogUtils.w(`Bloc.dispatch no handler, bloc = ${this.constructor.name}, event = ${name}`);
        return;
      }
      const result = handler.call(this, event);
      if (result && Symbol.asyncIterator in result) {
        // to its end also after dispose(): what a handler began, it finishes
        for await (const state of result) this.emitState(state);
      } else await result;
    } catch (error) {
      LogUtils.e(`Bloc.dispatch bloc = ${this.constructor.name}, event = ${name}, error = `, error);
      if (isUserStep) userSteps.tell?.(error);
    }
  }

  private handlerOf(event: BlocEvent): EventHandler<S> | undefined {
    this.handlers ??= this.createEventHandlers();
    const eventClass = event.constructor as EventClass & { [HANDLER_NAME]?: string };
    const handler = this.handlers.get(eventClass) ?? this.handlers.get(eventClass.name);
    if (handler) return handler;
    // event classes derive from each other, and a name inherited from another event is another event's handler
    const method = Object.hasOwn(eventClass, HANDLER_NAME) ? eventClass[HANDLER_NAME] : undefined;
    return method === undefined ? undefined : (this as any)[method];
  }
}
