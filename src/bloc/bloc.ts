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

/** Yields the states to publish. A handler that only changes `innerState` and calls `update()` may be plain async. */
export type EventHandler<S> = (event: any) => AsyncIterable<S> | Promise<void> | void;

/** All BLoCs that haven't been disposed, to find those that outlive their page. */
export const sAllBloc = new Set<Bloc>();

/** by prototype: the names of its methods that handle events */
const boundMethods = new WeakMap<object, Map<EventClass, string>>();

/** Makes a method the handler of these events. */
export function actionEvent<E extends BlocEvent>(...eventClasses: EventClass<E>[]) {
  return <M extends (event: E) => any>(prototype: object, name: string, _method: TypedPropertyDescriptor<M>): void => {
    const methods = boundMethods.get(prototype) ?? new Map<EventClass, string>();
    boundMethods.set(prototype, methods);
    for (const eventClass of eventClasses) methods.set(eventClass, name);
  };
}

/**
 * The handlers that `actionEvent` has bound to the methods of these objects. So a BLoC can leave each subject of its
 * page to an object of its own. Where two handle one event, the later object does it.
 */
export function handlersOf(...subjects: object[]): Map<EventClass, EventHandler<any>> {
  return new Map(
    subjects.flatMap((subject) => [...methodsOf(subject)].map(([event, name]) => [event, call(subject, name)])),
  );
}

const call =
  (subject: any, name: string): EventHandler<any> =>
  (event) =>
    subject[name](event);

/** The bound methods of an object, those of its base classes first. */
function methodsOf(subject: object): Map<EventClass, string> {
  const prototype = Object.getPrototypeOf(subject);
  if (!prototype) return new Map();
  return new Map([...methodsOf(prototype), ...(boundMethods.get(prototype) ?? [])]);
}

const contexts = new WeakMap<object, Context<any>>();

/**
 * Holds a page's data and logic: events in, states out. The constructor must not call overridable members, because a
 * subclass's fields are set only after it. So the subclass dispatches its first event itself.
 */
export abstract class Bloc<S = any> extends Disposable implements DisposableBag {
  /**
   * When true, an event waits until the handler of the previous one has ended. Such a handler must never await a
   * dispatch to its own BLoC (it would wait for itself), and shows progress by yielding states, because `update()` may
   * wait in the same queue.
   */
  protected oneAtATime = false;

  /** The page, dialog or sheet that draws this BLoC. Empty until then. */
  routeKey = "";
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

  /** Each BLoC class has its own React context, so that several BLoCs of one page don't hide each other. */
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

  /** The handlers that aren't methods of this class, by event class or its name. */
  createEventHandlers(): Map<EventClass | string, EventHandler<S>> {
    return new Map();
  }

  get currentState(): S {
    this.published ??= { state: this.initialState() };
    return this.published.state;
  }

  get state(): Observable<S> {
    return this.states;
  }

  /** whether anybody, usually a view, subscribes to the states */
  get isObserved(): boolean {
    return this.states.observed;
  }

  /**
   * Resolves when the event's handler has ended. A failing handler is logged, and the user is told if his tap caused
   * it. Handlers start in the order of dispatch, but only in the next microtask, so that a constructor can dispatch an
   * event before all fields are set. Events dispatched before `dispose()` are still handled: a closing page can save
   * its draft.
   */
  async dispatch(event: BlocEvent): Promise<void> {
    if (this.isDisposed) return;
    const isUserStep = userSteps.isUnderWay();
    await undefined;
    if (!this.oneAtATime) return this.handle(event, isUserStep);
    this.lastEvent = this.lastEvent.then(() => this.handle(event, isUserStep));
    return this.lastEvent;
  }

  /** Whether the user has entered something that no draft holds. The page then asks before it closes. */
  get hasUnsavedWork(): boolean {
    return false;
  }

  /** What the page would answer if the user confirmed it now; undefined while he has changed nothing. */
  get written(): unknown {
    return undefined;
  }

  /** Publishes the state at once, before any event that still waits. */
  emitState(state: S): void {
    if (this.isDisposed) return;
    this.published = { state };
    this.states.next(state);
  }

  addDisposable(item: DisposableLike): void {
    this.bag.addDisposable(item);
    // a handler that was still waiting when the page closed may have added subscriptions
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
        // run the handler to its end even after dispose(), so that its work isn't left half done
        for await (const state of result) this.emitState(state);
      } else await result;
    } catch (error) {
      LogUtils.e(`Bloc.dispatch bloc = ${this.constructor.name}, event = ${name}, error = `, error);
      if (isUserStep) userSteps.tell?.(error);
    }
  }

  private handlerOf(event: BlocEvent): EventHandler<S> | undefined {
    this.handlers ??= new Map([...handlersOf(this), ...this.createEventHandlers()]);
    return this.handlers.get(event.constructor as EventClass) ?? this.handlers.get(event.constructor.name);
  }
}
