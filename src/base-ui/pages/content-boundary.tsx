import { View } from "@host";
import { Component, type ReactNode } from "react";
import { errorSummary } from "@/base-business/error-text";
import { runtimeConstants } from "@/base-business/runtime-constants";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { getComponentErrorHandler } from "../base-component";
import { KivText } from "../views/kiv-text";

interface Props {
  pageName: string;
  build: () => ReactNode;
}

interface State {
  /** what was drawn last */
  build?: Props["build"];
  failure?: { error: unknown } | undefined;
}

const Content = ({ build }: Pick<Props, "build">) => build();

/** Stands between a page's frame and its content: content that fails to draw leaves the app bar and the way back. */
export class ContentBoundary extends Component<Props, State> {
  override state: State = {};

  static getDerivedStateFromProps({ build }: Props, state: State): State | null {
    // the page draws itself anew, perhaps from a state that can be shown
    return build === state.build ? null : { build, failure: undefined };
  }

  static getDerivedStateFromError(error: unknown): State {
    return { failure: { error } };
  }

  override componentDidCatch(error: unknown): void {
    getComponentErrorHandler()?.(error, `from page ${this.props.pageName}`);
  }

  override render(): ReactNode {
    const { failure } = this.state;
    if (!failure) return <Content build={this.props.build} />;
    return (
      <View style={{ flex: 1, justifyContent: "center", alignItems: "center", paddingHorizontal: Sizes.dp16 }}>
        <KivText style={[TextStyles.t16NR2, { marginBottom: Sizes.dp16 }]}>
          {`显示出错 联系KIV${runtimeConstants.PRODUCT_NAME}`}
        </KivText>
        <KivText style={TextStyles.t14NT2}>{`错误详情:${errorSummary(failure.error)}`}</KivText>
      </View>
    );
  }
}
