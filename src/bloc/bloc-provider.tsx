import { Component, type ReactNode } from "react";
import { Bloc } from "./bloc";

interface Props {
  bloc: Bloc;
  children?: ReactNode;
}

/** Hands a BLoC to all descendants, through the channels of its class and of the BLoC classes that it extends. */
export class BlocProvider extends Component<Props> {
  override render(): ReactNode {
    const { bloc } = this.props;
    let content = this.props.children;
    for (let clazz = bloc.constructor as typeof Bloc; clazz !== Bloc; clazz = Object.getPrototypeOf(clazz)) {
      const Channel = clazz.Context;
      content = <Channel value={bloc}>{content}</Channel>;
    }
    return content;
  }
}
