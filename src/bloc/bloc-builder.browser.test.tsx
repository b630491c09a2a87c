/*
 * Checks how views get at a BLoC's states: `BlocBuilder` through a subscription, and `contextType`
 * readers through the contexts that `BlocProvider` supplies. The small BLoCs count from 0 and
 * change only by `emitState`, so the drawn text shows which states got through. Rendering goes
 * through `flushSync`, so the text can be read right after each step.
 */
import { Component } from "react";
import { flushSync } from "react-dom";
import { createRoot } from "react-dom/client";
import { expect, test } from "vitest";
import { Bloc } from "./bloc";
import { BlocBuilder } from "./bloc-builder";
import { BlocProvider } from "./bloc-provider";

class CountBloc extends Bloc<number> {
  initialState() {
    return 0;
  }
}
/**
 * Even an empty subclass gets its own context, because `Bloc.Context` is stored by the class it is
 * read from.
 */
class OrderBloc extends CountBloc {}
class PatientBloc extends CountBloc {}

/**
 * Publishes while mounting. React mounts siblings in order, so placed before a `BlocBuilder` it
 * emits after the builder's constructor has read the state but before the builder subscribes.
 */
class Publisher extends Component<{ bloc: CountBloc }> {
  override componentDidMount() {
    this.props.bloc.emitState(3);
  }
  override render() {
    return null;
  }
}

class OrderReader extends Component {
  static override contextType = OrderBloc.Context;
  override render() {
    return `order ${OrderBloc.fromContext(this.context).currentState}`;
  }
}

class CountReader extends Component {
  static override contextType = CountBloc.Context;
  override render() {
    return `, nearest ${CountBloc.fromContext(this.context).currentState}`;
  }
}

function draw(element: React.ReactNode) {
  const container = document.createElement("div");
  const root = createRoot(container);
  flushSync(() => root.render(element));
  return {
    text: () => container.textContent,
    // Renders into the same root, so a mounted component is updated and keeps its state instead of
    // starting anew.
    redraw: (next: React.ReactNode) => flushSync(() => root.render(next)),
    root,
  };
}

test("draws the states that its condition accepts, of the BLoC that it has now", () => {
  const bloc = new CountBloc();
  const element = (source: Bloc<number>) => (
    <BlocBuilder bloc={source} condition={(shown, next) => next - shown < 10} build={(count) => `count ${count}`} />
  );
  const view = draw(element(bloc));
  expect(view.text()).toBe("count 0");
  flushSync(() => {
    // 1 is accepted, 20 is refused (20 - 1 = 19), 2 is accepted and 12 is refused (12 - 2 = 10,
    // not below 10). Compared with the refused 20, 12 would have passed, so the condition must get
    // the shown state, not the last published one.
    bloc.emitState(1);
    bloc.emitState(20);
    bloc.emitState(2);
    bloc.emitState(12);
  });
  expect(view.text()).toBe("count 2");
  expect(bloc.currentState).toBe(12);

  const other = new CountBloc();
  other.emitState(5);
  view.redraw(element(other));
  // The old BLoC must have no subscriber left: 3 - 5 is below 10, so the condition alone wouldn't
  // keep this state out.
  flushSync(() => bloc.emitState(3));
  expect(view.text()).toBe("count 5");

  flushSync(() => view.root.unmount());
  other.emitState(6);
});

test("draws a state that was published between its first render and its mounting", () => {
  const bloc = new CountBloc();
  const view = draw(
    <>
      <Publisher bloc={bloc} />
      <BlocBuilder bloc={bloc} build={(count) => `count ${count}`} />
    </>,
  );
  expect(view.text()).toBe("count 3");
});

test("each BLoC class reaches the views that ask for it or for its base", () => {
  const [order, patient] = [new OrderBloc(), new PatientBloc()];
  order.emitState(1);
  patient.emitState(2);
  const view = draw(
    <BlocProvider bloc={order}>
      <BlocProvider bloc={patient}>
        <OrderReader />
        <CountReader />
      </BlocProvider>
    </BlocProvider>,
  );
  // Both providers also fill `CountBloc.Context`, and the inner one wins there, hence 2;
  // `OrderBloc.Context` is filled by the outer one alone.
  expect(view.text()).toBe("order 1, nearest 2");
});
