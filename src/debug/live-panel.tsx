import { View } from "@host";
import type { ReactNode } from "react";
import { BaseComponent } from "@/base-ui/base-component";
import { ContentBoundary } from "@/base-ui/pages/content-boundary";
import { IconFontView } from "@/base-ui/views/icon-font";
import { AboveKeyboard } from "@/base-ui/views/keyboard-listener-view";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { Colors } from "@/theme/colors";
import { createShadowStyle, KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";

interface LivePanelProps {
  title: string;
  /** shown on the small button when the panel is folded */
  shortTitle: string;
  /** the position of that button, different for each tool */
  place: number;
  build: () => ReactNode;
}

const shadow = () => createShadowStyle({ shadowColor: "#0F1A2038", shadowRadius: 40 });

/**
 * A panel for developer tools above the lower half of the current page, which can still be used. It can be folded to a
 * small button.
 */
export class LivePanel extends BaseComponent<LivePanelProps, { folded: boolean }> {
  override state = { folded: false };

  private readonly toggle = (): void => this.setState(({ folded }) => ({ folded: !folded }));

  override render(): ReactNode {
    return (
      <View style={{ ...KIVStyles.absoluteFill, justifyContent: "flex-end", pointerEvents: "box-none" }}>
        {this.state.folded ? this.renderMark() : <AboveKeyboard>{this.renderPanel()}</AboveKeyboard>}
      </View>
    );
  }

  private renderMark(): ReactNode {
    const { title, shortTitle, place } = this.props;
    return (
      <KivView
        airTestKey={`展开${title}`}
        onClick={this.toggle}
        style={{
          ...KIVStyles.centerChild,
          ...shadow(),
          position: "absolute",
          right: 0,
          bottom: Sizes.dp128 + place * Sizes.dp52,
          width: Sizes.dp44,
          height: Sizes.dp44,
          borderTopLeftRadius: Sizes.dp22,
          borderBottomLeftRadius: Sizes.dp22,
          backgroundColor: Colors.white,
        }}
      >
        <KivText style={TextStyles.t12NM}>{shortTitle}</KivText>
      </KivView>
    );
  }

  private renderPanel(): ReactNode {
    const { title, build } = this.props;
    return (
      <View style={{ ...KIVStyles.panelTopStyle, ...shadow(), height: "42%", overflow: "hidden" }}>
        <View style={{ ...KIVStyles.rowAlignCenter, ...KIVStyles.bottomLine, height: Sizes.dp44 }}>
          <KivText style={[TextStyles.t16MT1, { flex: 1, marginLeft: Sizes.listHorizontalMargin }]}>{title}</KivText>
          <KivView
            airTestKey={`收起${title}`}
            onClick={this.toggle}
            style={{ ...KIVStyles.centerChild, width: Sizes.dp48, height: Sizes.dp44 }}
          >
            <IconFontView name="arrow-down-big" size={Sizes.dp16} color={Colors.T2} />
          </KivView>
        </View>
        <ContentBoundary pageName={title} build={build} />
      </View>
    );
  }
}
