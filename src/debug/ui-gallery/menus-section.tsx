/*
 * Shows a pop-up menu beside its button, and tool bars with several kinds of buttons. The menu
 * button hands its host node to openMenu, which measures it and places the menu from the result.
 * The tool bars only show their looks: their buttons do nothing. What the menu returns is dropped
 * as well.
 */
import { type HostNode, host, View } from "@host";
import type { ReactNode } from "react";
import { KivPopMenu, MenuItem } from "@/base-ui/menu/pop-menu";
import { KivToolBar, KivToolBarButtonStyle1, KivToolBarButtonStyle2 } from "@/base-ui/tool-bar/kiv-tool-bar";
import { ToolBar, ToolBarButtonStyle1, ToolBarButtonStyle2 } from "@/base-ui/tool-bar/tool-bar";
import { UiUtils } from "@/base-ui/utils/ui-utils";
import { IconFontView } from "@/base-ui/views/icon-font";
import { KivText } from "@/base-ui/views/kiv-text";
import { Spacer } from "@/base-ui/views/layout";
import { TotalAmount } from "@/base-ui/views/total-amount";
import { Colors } from "@/theme/colors";
import type { IconName } from "@/theme/icon-glyphs";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { Opener, PageGround, Sample } from "./sample";

const act = () => {};

/**
 * The text doubles as the value of the item, so entries of one menu need different texts if the
 * choice is to be told apart.
 */
const entry = (text: string, icon: IconName) =>
  new MenuItem({ value: text, text, icon: <IconFontView name={icon} size={Sizes.dp20} color={Colors.T2} /> });

async function openMenu(button: HostNode | null): Promise<void> {
  const { x, y, width, height } = await UiUtils.measureInWindow(button);
  // Distance from the right edge of the window to the middle of the button: in a window 400 wide,
  // a button at x 300 with width 60 gives 400 - 300 - 30 = 70.
  const right = host.window.width - x - width / 2;
  // y is the lower edge of the button less the safe status height: y 100, height 30 and a status
  // height of 40 give 90.
  await KivPopMenu.show(
    [entry("添加项目", "plus_circle_glyph"), entry("挂单", "clock"), entry("关闭收费单", "cross_circle")],
    { x: right - Sizes.dp24, y: y + height - UiUtils.safeStatusHeight() },
    { x: right },
  );
}

export const MenusSection = (): ReactNode => (
  <>
    <Sample label="菜单">
      <Spacer />
      <Opener text="更多" open={openMenu} />
    </Sample>
    <PageGround>
      <ToolBar>
        <KivText style={TextStyles.t14NT2}>合计</KivText>
        <TotalAmount amount={135} />
        <Spacer />
        <ToolBarButtonStyle1 text="收费" onClick={act} style={{ width: Sizes.dp128 }} />
      </ToolBar>
      <View style={{ height: Sizes.dp8 }} />
      <ToolBar>
        <ToolBarButtonStyle2 text="重置" onClick={act} />
        <ToolBarButtonStyle1 text="确定" />
      </ToolBar>
      <View style={{ height: Sizes.dp8 }} />
      <KivToolBar showCount={4} showMoreBtn>
        <KivToolBarButtonStyle1 text="完诊" onClick={act} />
        <KivToolBarButtonStyle2 text="打印" onClick={act} />
        <KivToolBarButtonStyle2 text="复制" onClick={act} />
        <KivToolBarButtonStyle2 text="分享" onClick={act} />
        <KivToolBarButtonStyle2 text="作废" disable />
      </KivToolBar>
    </PageGround>
  </>
);
