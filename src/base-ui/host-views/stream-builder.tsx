import type { ReactNode } from "react";
import type { Observable } from "rxjs";
import { BaseComponent } from "../base-component";

export interface StreamBuilderProps<T> {
  /** The first stream is used; later ones are ignored. */
  stream: Observable<T>;
  render: (data: T | undefined) => ReactNode;
}

/** Draws the latest value of a stream. */
export class StreamBuilder<T> extends BaseComponent<StreamBuilderProps<T>, { data?: T }> {
  override state: { data?: T } = {};

  override componentDidMount(): void {
    super.componentDidMount();
    this.props.stream.subscribe((data) => this.setState({ data })).addToDisposableBag(this);
  }

  override render(): ReactNode {
    return this.props.render(this.state.data);
  }
}
