/*
 * Shows the package's views in use, as small components that need no props. Apart from the badge
 * sample they share one frame, `Demo`, which puts a heading over its content, so a page can stack
 * several of them. They are plain functions, except for two classes that hold the state which
 * their sample changes on a tap.
 */
import { type Style, Text, View } from "@host";
import { Component, type ReactNode } from "react";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { URLProtocols } from "@/url-dispatcher/url-protocols";
import {
  KivIconfont,
  MobileDropdownArrowView,
  MobilePositiveSelectView,
  MobileRightArrowView,
  MobileTreeDotView,
} from "../icons";
import { KivAssetImage } from "../images";
import { KivDivider, KivGrid, KivMobileText, KivRadioBox, KivRadioButtonGroup } from "../kit-views";
import { KivBadge } from "../kiv-badge";
import { KivFlex } from "../kiv-flex";
import { KivMobileView } from "../kiv-mobile-view";
import { KivStepper } from "../kiv-stepper";
import { KivContentEmpty, KivMobileCollapse, KivQrCode } from "../own-views";

/**
 * Kept apart from `Demo` because the badge sample builds its own frame with the same spacing.
 */
const demoStyle: Style = { gap: Sizes.dp16, padding: Sizes.dp16 };

/**
 * Samples that share a page pass a heading of their own, as the two radio samples do; the others
 * fall back to the common one.
 */
const Demo = ({ heading = "基础用法", children }: { heading?: string; children: ReactNode }): ReactNode => (
  <View style={demoStyle}>
    <KivMobileText style={TextStyles.subTitleStyle2}>{heading}</KivMobileText>
    {children}
  </View>
);

export const KivAssetImageDemo = (): ReactNode => (
  <Demo>
    <KivAssetImage name="home_navi_guahao" ignoreTheme={false} style={{ width: Sizes.dp24, height: Sizes.dp24 }} />
    <KivAssetImage name="self_user_bg" ignoreTheme={false} style={{ width: "100%", height: Sizes.dp160 }} />
  </Demo>
);

export const KivContentEmptyDemo = (): ReactNode => (
  <Demo>
    <KivContentEmpty tips="暂无记录" />
  </Demo>
);

export const KivQrCodeDemo = (): ReactNode => (
  <Demo>
    <KivQrCode
      content={URLProtocols.DEMO_QR_CODE}
      color={Colors.black}
      style={{ width: Sizes.dp138, height: Sizes.dp138 }}
    />
  </Demo>
);

export const KivIconfontDemo = (): ReactNode => (
  <Demo>
    <KivFlex align="center" style={{ gap: Sizes.dp24 }}>
      <KivIconfont name="calendar" />
      <KivIconfont name="scan" size={Sizes.dp32} color={Colors.mainColor} />
      <MobileRightArrowView />
      <MobileDropdownArrowView />
      <MobileTreeDotView />
      <MobilePositiveSelectView />
    </KivFlex>
  </Demo>
);

/** Shows items in a row; a tap turns it into a column and back. */
export class KivFlexDemo extends Component<object, { vertical: boolean }> {
  override state = { vertical: false };

  override render(): ReactNode {
    const { vertical } = this.state;
    // The tap handler belongs to one render and sets the opposite of the `vertical` read there.
    // The fixed height leaves `space-between` some room to spread the items when they stand in a
    // column; without it the column would be only as high as its content.
    return (
      <Demo>
        <KivMobileView onClick={() => this.setState({ vertical: !vertical })}>
          <KivFlex
            vertical={vertical}
            justify="space-between"
            align="center"
            style={{ height: Sizes.dp160, padding: Sizes.dp12, backgroundColor: Colors.whiteSmoke }}
          >
            {["flex1", "flex2", "flex3"].map((item) => (
              <KivMobileText key={item} style={TextStyles.t16NT1}>
                {item}
              </KivMobileText>
            ))}
          </KivFlex>
        </KivMobileView>
      </Demo>
    );
  }
}

const gridCells = ["grid1", "grid2", "grid3", "grid4", "grid5", "grid6"].map((name) => ({ label: name, value: name }));

export function KivGridDemo(): ReactNode {
  // The same elements go into all four grids. That is allowed, since keys have to be unique only
  // among siblings.
  const cells = gridCells.map(({ label, value }) => (
    <View key={value} style={{ ...KIVStyles.centerChild, flex: 1, backgroundColor: Colors.mainColor_08 }}>
      <KivMobileText style={TextStyles.t14NT1}>{label}</KivMobileText>
    </View>
  ));
  // Each grid gets as many cells as its `crossAxisCount`: for a count of 3, `slice(0, 3)` yields
  // grid1 to grid3.
  return (
    <Demo>
      {[1, 2, 3, 4].map((count) => (
        <KivGrid key={count} crossAxisCount={count} crossAxisSpacing={Sizes.dp16} itemHeight={Sizes.dp24}>
          {cells.slice(0, count)}
        </KivGrid>
      ))}
    </Demo>
  );
}

export const KivDividerDemo = (): ReactNode => (
  <Demo>
    <KivDivider lineHeight={Sizes.dp2} color={Colors.window_bg} />
    <KivDivider lineHeight={Sizes.dp1} color={Colors.red} />
  </Demo>
);

export const KivRadioBoxDemo = (): ReactNode => (
  <Demo heading="Radio基础用法">
    <KivRadioBox text="" enable check />
  </Demo>
);

export const KivRadioButtonGroupDemo = (): ReactNode => (
  <Demo heading="RadioButtonGroup基础用法">
    <KivRadioButtonGroup labels={["是", "否"]} picked="否" marginBetweenItem={Sizes.dp24} />
  </Demo>
);

/**
 * The titles double as keys, so no two of them may be equal.
 */
export const KivCollapseDemo = (): ReactNode => (
  <Demo>
    <KivMobileCollapse>
      {["标题1", "标题2", "标题3", "标题4", "标题5"].map((title) => (
        <View key={title}>
          <KivMobileText style={TextStyles.t16NT1}>{title}</KivMobileText>
        </View>
      ))}
    </KivMobileCollapse>
  </Demo>
);

/**
 * The samples cover a dot, a number within the limit and one above it: 33 is below `maxValue`,
 * while 199 exceeds it and appears as 99+.
 */
export const KivBadgeDemo = (): ReactNode => (
  <View style={demoStyle}>
    <Text style={TextStyles.subTitleStyle2}>基础用法</Text>
    <KivFlex style={{ gap: Sizes.dp32 }}>
      <KivBadge dot>
        <KivMobileText style={TextStyles.t16NB}>小红点</KivMobileText>
      </KivBadge>
      <KivBadge maxValue={99} value={33} position={{ right: 0 }}>
        <KivIconfont name="board_1" size={Sizes.dp20} />
      </KivBadge>
      <KivBadge maxValue={99} value={199} position={{ right: 0 }}>
        <KivMobileText style={TextStyles.t16NB}>数字过大展示...</KivMobileText>
      </KivBadge>
    </KivFlex>
  </View>
);

export class KivStepperDemo extends Component<object, { value: number }> {
  override state = { value: 0 };

  override render(): ReactNode {
    // The stepper hands over a step, not the new value. Adding it inside the updater keeps quick
    // taps correct even when they come before the next render: from 0, the steps 1, 1 and -1 give
    // 1.
    return (
      <Demo>
        <KivStepper
          value={this.state.value}
          iconStyle={{ borderTopWidth: 0, borderBottomWidth: 0 }}
          onChange={(step) => this.setState(({ value }) => ({ value: value + step }))}
        />
      </Demo>
    );
  }
}
