/*
 * Provides the main button of the sign-in pages and the button for signing in with WeChat. Both
 * leave the action to their owner's `onClick`. The WeChat button also follows the status in
 * `wxLoginHelper`, because it can only be shown while that way of signing in is available.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { BaseComponent } from "@/base-ui/base-component";
import { KivButton } from "@/base-ui/buttons/kiv-button";
import { IconFontView } from "@/base-ui/views/icon-font";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView, type KivViewProps } from "@/base-ui/views/kiv-view";
import { Colors } from "@/theme/colors";
import { flattenStyles, KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { FontSizes, TextStyles } from "@/theme/text-styles";
import { wxLoginHelper } from "./wx-login-helper";

/** The main button of a sign-in page. */
export class LoginButton extends BaseComponent<KivViewProps & { title?: string | undefined }> {
  override render(): ReactNode {
    // `rest` is applied first, so the button's own text and colours win over it. The caller's
    // `style` is merged last and can replace the height or the background, for example.
    const { title = "登录", style, ...rest } = this.props;
    return (
      <KivButton
        {...rest}
        text={title}
        textStyle={TextStyles.t16NW.copyWith({ fontSize: FontSizes.size18, lineHeight: Sizes.dp24 })}
        pressColor={Colors.mainColorPress}
        style={{
          height: Sizes.dp48,
          borderRadius: Sizes.dp4,
          backgroundColor: Colors.mainColor,
          ...flattenStyles(style),
        }}
      />
    );
  }
}

const wechatGreen = "#1F9D55";

/** Hidden if signing in with WeChat isn't possible. */
export class LoginWithWeChatButton extends BaseComponent<{ onClick: () => void }> {
  override componentDidMount(): void {
    super.componentDidMount();
    // Whether WeChat can be used may change while the page is open, so each change of the status
    // renders the button again.
    wxLoginHelper.wxLoginStatusObserver.subscribe(() => this.requestRender()).addToDisposableBag(this);
  }

  override render(): ReactNode {
    // An empty view takes the button's place, so the owner needs no check of its own.
    if (!wxLoginHelper.isWxLoginEnable()) return <View />;
    return (
      <KivView
        style={{ ...KIVStyles.centerChild, flexDirection: "row", gap: Sizes.dp6, height: Sizes.dp44 }}
        onClick={this.props.onClick}
      >
        <IconFontView name="Wechat" size={Sizes.dp24} color={wechatGreen} />
        <KivText style={TextStyles.t16NT2}>微信一键登录</KivText>
      </KivView>
    );
  }
}
