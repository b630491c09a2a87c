/*
 * Draws the sign-in page from the bloc's current state and turns what the user does into requests
 * to the bloc. The header chooses between the code form and the password form, while the number
 * field above them is shared, so the number survives a switch. No input is kept here: text goes to
 * the bloc and comes back with the next state. The base class listens for a failed SMS request and
 * stops the countdown through the ref that the code form is given.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { KeyboardListenerView } from "@/base-ui/views/keyboard-listener-view";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { LicenseCheckViewV2 } from "./license-agreement";
import { LoginButton, LoginWithWeChatButton } from "./login-buttons";
import { CodeField, MobileField, PasswordField } from "./login-form";
import { LoginPasswordPageBloc, Mode, StateSendSMSFailed } from "./login-password-page-bloc";
import { SmsCodePage } from "./sms-code-page";

/** Signs in with an SMS code or a password. */
export class LoginPasswordPage extends SmsCodePage<LoginPasswordPageBloc, { jumpUrl?: string | undefined }> {
  /**
   * Has to be the class that this page's own bloc emits. The password reset has a separate class
   * of the same name, and with that one the `instanceof` test in the base would not match, leaving
   * the countdown running.
   */
  protected readonly sendFailed = StateSendSMSFailed;

  constructor(props: { jumpUrl?: string | undefined }) {
    super(props);
    // The URL is handed over once, on construction; a later change of the prop doesn't reach the
    // bloc.
    this.bloc = new LoginPasswordPageBloc(props.jumpUrl);
  }

  override pageName(): string {
    return "LoginPasswordPage";
  }

  override renderContent(): ReactNode {
    const { verifyCodeMode } = this.bloc.currentState;
    return (
      <View style={{ flex: 1 }}>
        {this._renderHeader()}
        <KivScrollView contentContainerStyle={{ paddingHorizontal: Sizes.dp32 }}>
          {this._renderMobileView()}
          {verifyCodeMode ? this._renderVerificationLoginForm() : this._renderPasswordLoginFrom()}
          <View style={{ height: Sizes.dp16 }} />
          <LoginWithWeChatButton onClick={() => this.bloc.requestLoginWithWeChat()} />
        </KivScrollView>
        <KeyboardListenerView>
          <LicenseCheckViewV2 />
        </KeyboardListenerView>
      </View>
    );
  }

  private _renderHeader(): ReactNode {
    const { mode } = this.bloc.currentState;
    // Highlights the title whose target equals the current mode. Pressing the highlighted one
    // still dispatches a switch, which takes the focus from the input and emits the same mode
    // again.
    const button = (title: string, target: Mode) => (
      <KivView
        style={{ height: Sizes.dp44, justifyContent: "center" }}
        onClick={() => this.bloc.requestSwitchLoginMode(target)}
      >
        <KivText style={target === mode ? TextStyles.t22MM : TextStyles.t22MT2}>{title}</KivText>
      </KivView>
    );
    return (
      <View
        style={{
          ...KIVStyles.centerChild,
          flexDirection: "row",
          gap: Sizes.dp32,
          paddingTop: Sizes.dp21,
          paddingBottom: Sizes.dp17,
        }}
      >
        {button("验证码登录", Mode.verifyCode)}
        {button("密码登录", Mode.password)}
      </View>
    );
  }

  private _renderMobileView(): ReactNode {
    const { mobile, countryCode } = this.bloc.currentState;
    return (
      <MobileField
        mobile={mobile}
        countryCode={countryCode}
        onChanged={(text) => this.bloc.requestUpdateMobile(text)}
        onCountryCodeChanged={(code) => this.bloc.requestUpdateMobileCountryCode(code)}
      />
    );
  }

  private _renderVerificationLoginForm(): ReactNode {
    // The keyboard's submit and the button share this path, so that both go through the same
    // checks and the same guard against repeated requests. The countdown ref below belongs to this
    // form; the base allows for it being empty while the password form is shown.
    const signIn = () => void this.bloc.requestVerifyCodeLogin();
    return (
      <>
        <CodeField
          key="code"
          code={this.bloc.currentState.verifyCode}
          countdown={this._countdownTimer}
          onChanged={(text) => this.bloc.requestUpdateVerificationCode(text)}
          onSend={() => this.bloc.requestSendVerificationCode()}
          onSubmit={signIn}
        />
        <LoginButton style={{ marginTop: Sizes.dp32 }} onClick={signIn} />
      </>
    );
  }

  private _renderPasswordLoginFrom(): ReactNode {
    const { password, showPassword } = this.bloc.currentState;
    // Uses the password from the bloc's state at the time of the event, not the one captured by
    // this rendering.
    const signIn = () => void this.bloc.requestPasswordLogin();
    return (
      <>
        <PasswordField
          key="password"
          hint="密码"
          password={password}
          shown={showPassword}
          onChanged={(text) => this.bloc.requestUpdatePassword(text)}
          onToggle={() => this.bloc.requestChangeShowPassword()}
          onSubmit={signIn}
        />
        <LoginButton style={{ marginTop: Sizes.dp32 }} onClick={signIn} />
        <KivView
          style={{ ...KIVStyles.centerChild, height: Sizes.dp44, marginTop: Sizes.dp8 }}
          onClick={() => this.bloc.requestResetPassword()}
        >
          <KivText style={TextStyles.t14NM}>忘记密码</KivText>
        </KivView>
      </>
    );
  }
}
