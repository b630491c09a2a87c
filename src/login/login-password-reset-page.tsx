/*
 * Shows the form for a new password and lets the caller wait for its outcome. `show` opens the
 * page and passes the number, URL and country code through the props to a new bloc. From then on
 * the bloc's state feeds the inputs, and each change goes back to it as a request. When the reset
 * succeeds, the bloc closes the page, and its result settles the promise that `show` returned.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { LoginButton, LoginWithWeChatButton } from "./login-buttons";
import { CodeField, MobileField, PasswordField } from "./login-form";
import {
  LoginConst,
  LoginPasswordResetPageBloc,
  type PasswordReset,
  StateSendSMSFailed,
} from "./login-password-reset-page-bloc";
import { SmsCodePage } from "./sms-code-page";

interface Props {
  /**
   * Only the starting value: the bloc copies it, and the user may edit it afterwards.
   */
  mobile: string;
  jumpUrl?: string | undefined;
  /**
   * If undefined, the default of the bloc's constructor applies, "86".
   */
  countryCode?: string | undefined;
}

/** Sets a new password with an SMS code. */
export class LoginPasswordResetPage extends SmsCodePage<LoginPasswordResetPageBloc, Props> {
  /** Returns the mobile number whose password was changed, or undefined if the employee goes back. */
  static show(mobile: string, jumpUrl?: string, countryCode = "86"): Promise<PasswordReset | undefined> {
    return KIVNavigator.navigateToPage<PasswordReset>(
      <LoginPasswordResetPage mobile={mobile} jumpUrl={jumpUrl} countryCode={countryCode} />,
    );
  }

  /**
   * Refers to the class from the reset bloc, not to the one of the same name for signing in. The
   * base compares emitted states with it to stop the countdown.
   */
  protected readonly sendFailed = StateSendSMSFailed;

  constructor(props: Props) {
    super(props);
    this.bloc = new LoginPasswordResetPageBloc(props.mobile, props.jumpUrl, props.countryCode);
  }

  override pageName(): string {
    return "LoginPasswordResetPage";
  }

  override renderContent(): ReactNode {
    const { bloc } = this;
    const { username, countryCode, verifyCode, password1, password2, showPassword } = bloc.currentState;
    const { restPasswordMinLength, resetPasswordMaxLength } = LoginConst;
    // Spread into both password inputs, so that either toggle shows or hides the two together.
    const passwords = { shown: showPassword, onToggle: () => bloc.requestChangeShowPassword() };
    // Used by the button and by the keyboard's submit in the last input. The promise is dropped
    // because the bloc itself reports faults and closes the page.
    const submit = () => void bloc.requestSubmit();
    return (
      <KivScrollView contentContainerStyle={{ paddingHorizontal: Sizes.dp32 }}>
        <KivText style={[TextStyles.t22MM, { textAlign: "center", marginTop: Sizes.dp28, marginBottom: Sizes.dp24 }]}>
          重置密码
        </KivText>
        <MobileField
          mobile={username}
          countryCode={countryCode}
          onChanged={(text) => bloc.requestUpdateUsername(text)}
          onCountryCodeChanged={(code) => bloc.requestUpdateMobileCountryCode(code)}
        />
        <CodeField
          code={verifyCode}
          countdown={this._countdownTimer}
          onChanged={(text) => bloc.requestUpdateVerificationCode(text)}
          onSend={() => bloc.requestSendVerificationCode()}
        />
        <PasswordField
          {...passwords}
          hint={`新密码（${restPasswordMinLength}-${resetPasswordMaxLength}位）`}
          password={password1}
          onChanged={(text) => bloc.requestUpdatePassword1(text)}
        />
        <PasswordField
          {...passwords}
          hint="再次输入新密码"
          password={password2}
          onChanged={(text) => bloc.requestUpdatePassword2(text)}
          onSubmit={submit}
        />
        <LoginButton title="重置密码" style={{ marginTop: Sizes.dp32 }} onClick={submit} />
        <View style={{ height: Sizes.dp16 }} />
        <LoginWithWeChatButton onClick={() => bloc.requestLoginWithWeChat()} />
      </KivScrollView>
    );
  }
}
