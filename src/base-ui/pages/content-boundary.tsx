import { View } from "@host";
import { Component, type ReactElement, type ReactNode } from "react";
import { errorSummary } from "@/base-business/error-text";
import { runtimeConstants } from "@/base-business/runtime-constants";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { getComponentErrorHandler } from "../base-component";
import { KivText } from "../views/kiv-text";

interface Props {
  /** tells the crash report where it happened */
  origin: string;
  /** Without one the place stays empty. */
  fallback?: ((error: unknown) => ReactNode) | undefined;
  children: ReactNode;
}

interface State {
  /** what was drawn last */
  children?: ReactNode;
  failure?: { error: unknown } | undefined;
}

/** Reports what fails to draw and keeps it from taking the rest of the screen along. */
export class RenderBoundary extends Component<Props, State> {
  override state: State = {};

  static getDerivedStateFromProps({ children }: Props, state: State): State | null {
    // the owner draws them anew, perhaps from a state that can be shown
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

/** Calls `build` below the boundary, which catches nothing of its own rendering. */
export const Built = ({ build }: { build: () => ReactNode }): ReactNode => build();

/** Stands between a page's frame and its content: content that fails to draw leaves the app bar and the way back. */
export const ContentBoundary = ({ pageName, build }: { pageName: string; build: () => ReactNode }): ReactNode => (
  <RenderBoundary origin={`page ${pageName}`} fallback={renderFailure}>
    <Built build={build} />
  </RenderBoundary>
);
