/*
 * Provides the inputs of the sign-in forms and the button that requests an SMS code.
 * `MobileField`, `CodeField` and `PasswordField` set up the same `LoginFormTextFiled` with
 * different icons, keyboards and widgets on the right. The values belong to the owner: an input
 * reports each change and shows what it gets back. `CountdownTimerView` is the exception, since it
 * keeps the remaining seconds itself and the owner can end them through a ref.
 */
import { type TextInputProps, View } from "@host";
import type { ReactNode, Ref } from "react";
import { interval, type Subscription } from "rxjs";
import { BaseComponent } from "@/base-ui/base-component";
import { TouchArea } from "@/base-ui/buttons/touch-area";
import { KivTextInput } from "@/base-ui/text-input/kiv-text-input";
import { Const } from "@/base-ui/utils/const";
import { IconFontView } from "@/base-ui/views/icon-font";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { Colors } from "@/theme/colors";
import type { IconName } from "@/theme/icon-glyphs";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { PhoneCountryCodeSelectView } from "@/views/phone-country-code";

export interface LoginFormTextFiledProps extends Pick<TextInputProps, "maxLength" | "keyboardType"> {
  icon: IconName;
  value: string | undefined;
  hint: string;
  /**
   * Drawn after the input, for example the button that requests a code.
   */
  rightWidget?: ReactNode;
  onChanged: (text: string) => void;
  /** called when the user confirms with the keyboard */
  onSubmit?: (() => void) | undefined;
}

/** One input of a sign-in form. */
export class LoginFormTextFiled extends BaseComponent<LoginFormTextFiledProps, { focused?: boolean }> {
  override state: { focused?: boolean } = {};

  override render(): ReactNode {
    // `input` holds what is left, such as `maxLength` and `keyboardType`, and goes to the text
    // input unchanged. An undefined value becomes empty text.
    const { icon, value = "", hint, rightWidget, onChanged, onSubmit, ...input } = this.props;
    return (
      <View
        style={{
          ...KIVStyles.rowAlignCenter,
          gap: Sizes.dp12,
          height: Sizes.dp56,
          borderBottomWidth: Sizes.dp1,
          borderColor: this.state.focused ? Colors.mainColor : Colors.dividerLineColor,
        }}
      >
        <IconFontView name={icon} size={Sizes.dp24} />
        <KivTextInput
          {...input}
          value={value}
          placeholder={hint}
          returnKeyType={onSubmit ? "go" : "done"}
          style={{ ...TextStyles.t18NT1, flex: 1, height: "100%" }}
          onChangeText={onChanged}
          onSubmitEditing={onSubmit}
          onFocus={() => this.setState({ focused: true })}
          onBlur={() => this.setState({ focused: false })}
        />
        {rightWidget}
      </View>
    );
  }
}

const countdownSeconds = 60;

/** A button that requests an SMS code. It is disabled until the countdown has ended. */
export class CountdownTimerView extends BaseComponent<
  { enable?: boolean | undefined; onClick: () => void },
  { left: number }
> {
  /**
   * The seconds until a code can be requested again; 0 means that the button is shown.
   */
  override state = { left: 0 };
  private timer: Subscription | undefined;

  override componentWillUnmount(): void {
    super.componentWillUnmount();
    // Without this the interval would go on and set the state of a component that is gone.
    this.timer?.unsubscribe();
  }

  /**
   * Ends the countdown early and shows the button again. Owners can call it through the ref, for
   * example when a request for a code has failed.
   */
  stop(): void {
    this.timer?.unsubscribe();
    this.setState({ left: 0 });
  }

  private readonly start = (): void => {
    // the end is compared with the clock, because timers stop while the phone sleeps
    const end = Date.now() + countdownSeconds * 1000;
    // An earlier interval must end first, otherwise two of them would set `left` in turn.
    this.timer?.unsubscribe();
    this.timer = interval(1000).subscribe(() => {
      // Rounding hides the small delays of the timer: with 39.96 seconds to go, 40 is shown. After
      // the phone has slept for 90 seconds the result is negative, so the next tick stops the
      // countdown.
      const left = Math.round((end - Date.now()) / 1000);
      if (left > 0) this.setState({ left });
      else this.stop();
    });
    // Set before `onClick` is called, so that an owner who calls `stop` at once has the last word.
    // In the other order `left` would return to 60 with no timer to count it down.
    this.setState({ left: countdownSeconds });
    this.props.onClick();
  };

  override render(): ReactNode {
    const { enable = true } = this.props;
    const { left } = this.state;
    // During the countdown there is just a text without a click handler, so a second request can't
    // be sent.
    if (left > 0) return <KivText style={TextStyles.t16NT3}>{`${left}秒后重发`}</KivText>;
    return (
      <KivView onClick={enable ? this.start : undefined}>
        <TouchArea width={Sizes.dp44} height={Sizes.dp22} />
        <KivText style={enable ? TextStyles.t16NM : TextStyles.t16NT4}>获取验证码</KivText>
      </KivView>
    );
  }
}

// ------------------------------------------------------------ the inputs that sign-in and password reset share

export const MobileField = (props: {
  mobile: string;
  countryCode: string;
  onChanged: (text: string) => void;
  onCountryCodeChanged: (code: string) => void;
}): ReactNode => (
  <LoginFormTextFiled
    icon="Phone"
    value={props.mobile}
    hint="手机号"
    keyboardType="numeric"
    maxLength={Const.mobileMaxLength}
    onChanged={props.onChanged}
    rightWidget={<PhoneCountryCodeSelectView code={props.countryCode} onChange={props.onCountryCodeChanged} />}
  />
);

/**
 * `countdown` gives the owner the timer view, so that it can call `stop`. `onSend` runs when the
 * countdown has already started.
 */
export const CodeField = (props: {
  code: string | undefined;
  countdown: Ref<CountdownTimerView>;
  onChanged: (text: string) => void;
  onSend: () => void;
  onSubmit?: () => void;
}): ReactNode => (
  <LoginFormTextFiled
    icon="Safe_Code"
    value={props.code}
    hint="验证码"
    keyboardType="numeric"
    onChanged={props.onChanged}
    onSubmit={props.onSubmit}
    rightWidget={<CountdownTimerView ref={props.countdown} onClick={props.onSend} />}
  />
);

/**
 * The owner keeps `shown` and changes it in `onToggle`. The field turns it into the keyboard type:
 * "password" while the text is hidden, "default" while it is readable.
 */
export const PasswordField = (props: {
  hint: string;
  password: string | undefined;
  /** whether the password is readable */
  shown: boolean;
  onChanged: (text: string) => void;
  onToggle: () => void;
  onSubmit?: () => void;
}): ReactNode => (
  <LoginFormTextFiled
    icon="Password"
    value={props.password}
    hint={props.hint}
    keyboardType={props.shown ? "default" : "password"}
    onChanged={props.onChanged}
    onSubmit={props.onSubmit}
    rightWidget={
      <KivView accessibilityLabel={props.shown ? "隐藏密码" : "显示密码"} onClick={props.onToggle}>
        <TouchArea width={Sizes.dp20} height={Sizes.dp20} />
        <IconFontView name={props.shown ? "eye" : "eye_closed"} size={Sizes.dp20} />
      </KivView>
    }
  />
);
