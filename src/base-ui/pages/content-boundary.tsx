import { View } from "@host";
import { Component, type ReactElement, type ReactNode } from "react";
import { errorSummary } from "@/base-business/error-text";
import { runtimeConstants } from "@/base-business/runtime-constants";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { getComponentErrorHandler } from "../base-component";
import { KivText } from "../views/kiv-text";

interface Props {
  /** names the place in the crash report */
  origin: string;
  /** Drawn instead of children that fail; nothing by default. */
  fallback?: ((error: unknown) => ReactNode) | undefined;
  children: ReactNode;
}

interface State {
  /** the children drawn last */
  children?: ReactNode;
  failure?: { error: unknown } | undefined;
}

/** Reports render errors of its children, and keeps the rest of the screen alive. */
export class RenderBoundary extends Component<Props, State> {
  override state: State = {};

  static getDerivedStateFromProps({ children }: Props, state: State): State | null {
    // new children may be drawable, so try again
    return children === state.children ? null : { children, failure: undefined };
  }

  static getDerivedStateFromError(error: unknown): State {
    return { failure: { error } };
  }

  override componentDidCatch(error: unknown): void {
    getComponentErrorHandler()?.(error, `from ${this.props.origin}`);
  }

  override render(): ReactNode {
    const { failure } = this.state;
    return failure ? this.props.fallback?.(failure.error) : this.props.children;
  }
}

export const renderFailure = (error: unknown): ReactElement => (
  <View style={{ flex: 1, justifyContent: "center", alignItems: "center", paddingHorizontal: Sizes.dp16 }}>
    <KivText style={[TextStyles.t16NR2, { marginBottom: Sizes.dp16 }]}>
      {`显示出错 联系KIV${runtimeConstants.PRODUCT_NAME}`}
    </KivText>
    <KivText style={TextStyles.t14NT2}>{`错误详情:${errorSummary(error)}`}</KivText>
  </View>
);

/** Calls `build` in a component of its own, since a boundary catches only errors of components below it. */
export const Built = ({ build }: { build: () => ReactNode }): ReactNode => build();

/** Catches errors of a page's content, so that the app bar and the way back stay. */
export const ContentBoundary = ({ pageName, build }: { pageName: string; build: () => ReactNode }): ReactNode => (
  <RenderBoundary origin={`page ${pageName}`} fallback={renderFailure}>
    <Built build={build} />
  </RenderBoundary>
);
