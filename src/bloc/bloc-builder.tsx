import { Component, type ReactNode } from "react";
import type { Subscription } from "rxjs";
import type { Bloc } from "./bloc";
import { OwnRoute } from "./own-route";

interface Props<S> {
  bloc: Bloc<S>;
  /** whether the next state needs a new render; the first argument is the state shown now */
  condition?: (previous: S, next: S) => boolean;
  build: (state: S) => ReactNode;
}

/** Draws each state that a BLoC publishes. */
export class BlocBuilder<S = any> extends Component<Props<S>, { shown: S }> {
  static override contextType = OwnRoute;
  declare context: string;
  private subscription: Subscription | undefined;
  private shown: S;

  constructor(props: Props<S>) {
    super(props);
    this.shown = props.bloc.currentState;
    this.state = { shown: this.shown };
  }

  override componentDidMount(): void {
    this.follow();
  }

  override componentDidUpdate(previous: Props<S>): void {
    if (previous.bloc === this.props.bloc) return;
    this.subscription?.unsubscribe();
    this.follow();
  }

  override componentWillUnmount(): void {
    this.subscription?.unsubscribe();
  }

  override render(): ReactNode {
    return this.props.build(this.state.shown);
  }

  private follow(): void {
    const { bloc } = this.props;
    // a dialog may draw the page's BLoC too
    bloc.routeKey ||= this.context;
    this.subscription = bloc.state.subscribe((state) => this.accept(state));
    // a state may have been published between construction and mounting
    if (bloc.currentState !== this.shown) this.accept(bloc.currentState);
  }

  private accept(next: S): void {
    // compare with the last accepted state, since React may not have drawn it yet
    if (this.props.condition && !this.props.condition(this.shown, next)) return;
    this.shown = next;
    this.setState({ shown: next });
  }
}
