/*
 * Checks the event queue of `Bloc`: how a handler is found, when it runs, what it publishes, and
 * what remains possible after `dispose()`. The test BLoCs collect words in one string, so the
 * order in which handlers ran can be read from the text. Tests subscribe in the same synchronous
 * run that creates the BLoC, since the states aren't replayed and the first event is handled a
 * microtask later. A `Completer` holds a handler open until the test lets it go on.
 */
import { failOnLeaks } from "@testing/leaks";
import { expect, test, vi } from "vitest";
import { Completer } from "@/common-base-module/async";
import { userSteps } from "@/common-base-module/user-steps";
import { actionEvent, Bloc, BlocEvent, type EventHandler, sAllBloc } from "./bloc";

failOnLeaks();

class _EventAdd extends BlocEvent {
  constructor(readonly word: string) {
    super();
  }
}
class _EventAddTwice extends _EventAdd {}
class _EventWait extends BlocEvent {
  constructor(readonly until: Promise<unknown>) {
    super();
  }
}
class _EventFail extends BlocEvent {}
/**
 * Handlers are looked up by the exact class or its name, not through base classes, so this event
 * finds none.
 */
class _EventUnknown extends _EventAddTwice {}

class WordsBloc extends Bloc<string> {
  protected words = "";

  constructor() {
    super();
    this.dispatch(new _EventAdd("start"));
  }

  initialState() {
    return this.words;
  }

  /**
   * Together with `addTwice` below, this covers the three ways to register: by class, by class
   * name and by decorator. The methods can be passed unbound because `Bloc` calls them with itself
   * as `this`.
   */
  override createEventHandlers() {
    return new Map<any, EventHandler<string>>([
      [_EventAdd, this.add],
      ["_EventWait", this.wait],
      [_EventFail, this.fail],
    ]);
  }

  async *add({ word }: _EventAdd) {
    this.words += ` ${word}`;
    yield this.words;
  }

  @actionEvent(_EventAddTwice)
  async *addTwice({ word }: _EventAddTwice) {
    // Yields twice to show that states are published as they come: after "start", the word "b"
    // gives "start b" and then "start b b".
    yield `${this.words} ${word}`;
    this.words += ` ${word} ${word}`;
    yield this.words;
  }

  async *wait({ until }: _EventWait) {
    await until;
    this.words += " waited";
    yield this.words;
  }

  async fail() {
    // This change outlives the error: nothing is published now, but the next state that is yielded
    // contains "failed".
    this.words += " failed";
    throw new Error("broken");
  }
}

/**
 * Its fields are set after the constructor of `WordsBloc` has dispatched "start". Since handling
 * begins a microtask later, that event still sees "queued" and the one-at-a-time setting.
 */
class QueuedBloc extends WordsBloc {
  protected override oneAtATime = true;
  // set only after the base class's constructor has dispatched its first event
  protected override words = "queued";
}

function watch(bloc: WordsBloc): string[] {
  const seen: string[] = [];
  // Trims because `add` puts a space before each word, which leaves one at the front when the
  // words began empty.
  bloc.state.subscribe((state) => seen.push(state.trim()));
  return seen;
}

test("finds a handler by event class, by name and by `actionEvent`, and publishes each state in order", async () => {
  const bloc = new WordsBloc();
  const seen = watch(bloc);
  expect(bloc.currentState).toBe("");
  await bloc.dispatch(new _EventAddTwice("b"));
  await bloc.dispatch(new _EventWait(Promise.resolve()));
  // extends an event that has a handler by `actionEvent`, but has none itself
  await bloc.dispatch(new _EventUnknown("c"));
  expect(seen).toEqual(["start", "start b", "start b b", "start b b waited"]);
  expect(bloc.currentState.trim()).toBe(seen.at(-1));
  bloc.dispose();
});

test("a failing handler publishes nothing and doesn't stop other handlers", async () => {
  const bloc = new QueuedBloc();
  const seen = watch(bloc);
  await bloc.dispatch(new _EventFail());
  // Is handled although the event before it in the queue failed, because `handle` catches the
  // error and the chain of promises goes on.
  await bloc.dispatch(new _EventAdd("next"));
  expect(seen).toEqual(["queued start", "queued start failed next"]);
  bloc.dispose();
});

test("a failure is told to the user if his tap caused it, but not if background work did", async () => {
  const bloc = new WordsBloc();
  const tell = vi.fn();
  userSteps.tell = tell;
  await bloc.dispatch(new _EventFail());
  expect(tell).not.toHaveBeenCalled();
  // Must come before the dispatch, which notes at its very start whether a user step is under way.
  userSteps.tapped();
  await bloc.dispatch(new _EventFail());
  expect(tell).toHaveBeenCalledExactlyOnceWith(new Error("broken"));
  // `userSteps` is shared by the whole module, so the callback must not stay for later tests.
  userSteps.tell = undefined;
  bloc.dispose();
});

test.each([
  [WordsBloc, ["start", "start typed", "start typed waited"]],
  [QueuedBloc, ["queued start", "queued start waited", "queued start waited typed"]],
])("while a handler of %o waits, other events run unless it asks for order", async (BlocClass, expected) => {
  const bloc = new BlocClass();
  const seen = watch(bloc);
  const reply = new Completer();
  const waiting = bloc.dispatch(new _EventWait(reply.promise));
  const typing = bloc.dispatch(new _EventAdd("typed"));
  // A timeout lets all pending microtasks run first. By then `WordsBloc` has handled "typed",
  // while `QueuedBloc` still holds it behind the waiting handler.
  await new Promise((resolve) => setTimeout(resolve));
  reply.resolve();
  await Promise.all([waiting, typing]);
  expect(seen).toEqual(expected);
  bloc.dispose();
});

test("events dispatched before the page closed are still handled, later ones aren't", async () => {
  const bloc = new QueuedBloc();
  const reply = new Completer();
  const asked = [bloc.dispatch(new _EventWait(reply.promise)), bloc.dispatch(new _EventAdd("saved"))];
  // Comes before any handler has started, even the one for "start"; all three events were accepted
  // before it and still run.
  bloc.dispose();
  reply.resolve();
  await Promise.all(asked);
  await bloc.dispatch(new _EventAdd("late"));
  // Reads the words directly, because `emitState` ignores states after `dispose()` and so nothing
  // was published.
  expect(bloc.initialState()).toBe("queued start waited saved");
});

test("after dispose a late reply changes nothing and leaves nothing open", async () => {
  const bloc = new WordsBloc();
  const seen = watch(bloc);
  const reply = new Completer();
  const waiting = bloc.dispatch(new _EventWait(reply.promise));
  await new Promise((resolve) => setTimeout(resolve));
  expect(sAllBloc.has(bloc)).toBe(true);
  bloc.dispose();
  expect(sAllBloc.has(bloc)).toBe(false);

  let released = false;
  // Acts like a handler that subscribes to something after the page has closed: `addDisposable`
  // must release the item at once, as no later `dispose()` will.
  reply.promise.then(() => bloc.addDisposable({ dispose: () => (released = true) }));
  reply.resolve();
  await waiting;
  await bloc.dispatch(new _EventAdd("late"));
  bloc.emitState("late");
  expect(seen).toEqual(["start"]);
  expect(released).toBe(true);
});
