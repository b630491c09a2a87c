import { Component, type ReactNode } from "react";
import { Bloc } from "./bloc";

interface Props {
  bloc: Bloc;
  children?: ReactNode;
}

/** Makes a BLoC available to all descendants, under its own class and under every BLoC class it extends. */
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
