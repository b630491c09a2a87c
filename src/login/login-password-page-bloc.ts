import { KivTextInput } from "@/base-ui/text-input/kiv-text-input";
import { OneRequest } from "@/base-ui/toast/one-request";
import { Toast } from "@/base-ui/toast/toast";
import { ValidatorUtils } from "@/base-ui/utils/validator-utils";
import { actionEvent, BlocEvent } from "@/bloc/bloc";
import { WorkingStateBloc } from "@/bloc/working-state-bloc";
import { userCenter } from "@/user-center/user-center";
import { LoginPasswordResetPage } from "./login-password-reset-page";
import { requestSmsCode } from "./sms-code";

export enum Mode {
  verifyCode = 0,
  password = 1,
}

export class State {
  mode = Mode.verifyCode;
  mobile = "";
  verifyCode?: string;
  password = "";
  showPassword = false;
  /** without "+" */
  countryCode = "86";
  sendSMSError?: unknown;

  get verifyCodeMode(): boolean {
    return this.mode === Mode.verifyCode;
  }

  get passwordMode(): boolean {
    return this.mode === Mode.password;
  }

  clone(): State {
    // Copies own fields only: the two getters stay on the prototype and follow the copied `mode`.
    // The result is a plain `State`, even when called on a subclass.
    return Object.assign(new State(), this);
  }
}

/** Emitted once if the SMS code couldn't be sent. */
export class StateSendSMSFailed extends State {
  static fromState(state: State): StateSendSMSFailed {
    // The class itself carries the message, since listeners test it with `instanceof`. The next
    // `change` emits a plain `State` again, so later input doesn't repeat the failure.
    return Object.assign(new StateSendSMSFailed(), state);
  }
}

class _EventUpdateMobile extends BlocEvent {
  constructor(readonly mobile: string) {
    super();
  }
}
class _EventUpdateMobileCountryCode extends BlocEvent {
  constructor(readonly code: string) {
    super();
  }
}
class _EventUpdateVerificationCode extends BlocEvent {
  constructor(readonly code: string) {
    super();
  }
}
class _EventSendVerificationCode extends BlocEvent {}
class _EventUpdatePassword extends BlocEvent {
  constructor(readonly password: string) {
    super();
  }
}
class _EventLoginWithWeChat extends BlocEvent {}
class _EventLoginWithVerifyCode extends BlocEvent {}
class _EventSwitchLoginMode extends BlocEvent {
  constructor(readonly mode: Mode) {
    super();
  }
}
class _EventLoginWithPassword extends BlocEvent {}
class _EventResetPassword extends BlocEvent {}
class _EventChangeShowPassword extends BlocEvent {}

/** the countries to which SMS codes can be sent */
const smsCountryCodes = ["86", "852", "853", "886"];

export class LoginPasswordPageBloc extends WorkingStateBloc<State> {
  protected readonly innerState = new State();
  /**
   * Shared by the code and password sign-ins, so that a tap on one is also dropped while the other
   * is still running.
   */
  private readonly signIn = new OneRequest(this);

  constructor(readonly jumpUrl?: string) {
    super();
  }

  requestUpdateMobile(mobile: string) {
    return this.dispatch(new _EventUpdateMobile(mobile));
  }
  requestUpdateMobileCountryCode(code: string) {
    return this.dispatch(new _EventUpdateMobileCountryCode(code));
  }
  requestUpdateVerificationCode(code: string) {
    return this.dispatch(new _EventUpdateVerificationCode(code));
  }
  requestSendVerificationCode() {
    return this.dispatch(new _EventSendVerificationCode());
  }
  requestUpdatePassword(password: string) {
    return this.dispatch(new _EventUpdatePassword(password));
  }
  requestLoginWithWeChat() {
    return this.dispatch(new _EventLoginWithWeChat());
  }
  requestVerifyCodeLogin() {
    return this.dispatch(new _EventLoginWithVerifyCode());
  }
  requestSwitchLoginMode(mode: Mode) {
    return this.dispatch(new _EventSwitchLoginMode(mode));
  }
  requestPasswordLogin() {
    return this.dispatch(new _EventLoginWithPassword());
  }
  requestResetPassword() {
    return this.dispatch(new _EventResetPassword());
  }
  requestChangeShowPassword() {
    return this.dispatch(new _EventChangeShowPassword());
  }

  private async *change(values: Partial<State>): AsyncIterable<State> {
    // An async generator runs only when iterated: calling this without returning the result or
    // delegating to it changes nothing. The copy keeps states that were already emitted from
    // changing with later input.
    yield Object.assign(this.innerState, values).clone();
  }

  @actionEvent(_EventUpdateMobile)
  protected _mapEventUpdateMobile({ mobile }: _EventUpdateMobile) {
    return this.change({ mobile });
  }

  @actionEvent(_EventUpdateMobileCountryCode)
  protected _mapEventUpdateMobileCountryCode({ code }: _EventUpdateMobileCountryCode) {
    // For "1", the country code is stored without waiting for the toast, while the switch to the
    // password form follows once the toast's promise resolves. "852" is in the list and changes
    // nothing but the code.
    if (!smsCountryCodes.includes(code)) {
      void Toast.show("当前地区只支持密码登录", { warning: true }).then(() =>
        this.requestSwitchLoginMode(Mode.password),
      );
    }
    return this.change({ countryCode: code });
  }

  @actionEvent(_EventUpdateVerificationCode)
  protected _mapEventUpdateVerificationCode({ code }: _EventUpdateVerificationCode) {
    return this.change({ verifyCode: code });
  }

  @actionEvent(_EventSendVerificationCode)
  protected async *_mapEventSendVerificationCode(): AsyncIterable<State> {
    const { mobile, countryCode } = this.innerState;
    try {
      await requestSmsCode(mobile, countryCode, "login");
    } catch (error) {
      // `requestSmsCode` has already told the user the reason, so the error is only recorded here
      // and passed on as a state instead of failing the dispatch.
      this.innerState.sendSMSError = error;
      yield StateSendSMSFailed.fromState(this.innerState);
    }
  }

  @actionEvent(_EventUpdatePassword)
  protected _mapEventUpdatePassword({ password }: _EventUpdatePassword) {
    return this.change({ password });
  }

  @actionEvent(_EventLoginWithWeChat)
  protected _mapEventLoginWithWeChat(): void {
    void userCenter.loginWithWeChat(this.jumpUrl);
  }

  @actionEvent(_EventLoginWithVerifyCode)
  protected async _mapEventLoginWithVerifyCode(): Promise<void> {
    const { mobile, countryCode, verifyCode } = this.innerState;
    // The validator itself tells the user what is wrong with the number; a second message here
    // would show the fault twice.
    if (!ValidatorUtils.validatePhoneNumber(mobile, false, countryCode)) return;
    if (!verifyCode) return showMissing("请输入验证码");
    await this.signIn.run("正在登录", () =>
      userCenter.loginWithVerifyCode(mobile, countryCode, verifyCode, this.jumpUrl),
    );
  }

  @actionEvent(_EventSwitchLoginMode)
  protected _mapEventSwitchLoginMode({ mode }: _EventSwitchLoginMode) {
    KivTextInput.focusInput?.blur();
    return this.change({ mode });
  }

  @actionEvent(_EventLoginWithPassword)
  protected async _mapEventLoginWithPassword(): Promise<void> {
    const { mobile, countryCode, password } = this.innerState;
    if (!ValidatorUtils.validatePhoneNumber(mobile, false, countryCode)) return;
    if (!password) return showMissing("请输入密码");
    await this.signIn.run("正在登录", () => userCenter.loginWithPassword(mobile, countryCode, password, this.jumpUrl));
  }

  @actionEvent(_EventResetPassword)
  protected async *_mapEventResetPassword(): AsyncIterable<State> {
    const { mobile, countryCode } = this.innerState;
    const reset = await LoginPasswordResetPage.show(mobile, this.jumpUrl, countryCode);
    // Going back gives undefined and leaves the state alone. After a reset, `mobile` and
    // `countryCode` overwrite the fields of the same names, and the password typed earlier is
    // emptied because it has been replaced.
    if (reset) yield* this.change({ ...reset, password: "" });
  }

  @actionEvent(_EventChangeShowPassword)
  protected _mapEventChangeShowPassword() {
    return this.change({ showPassword: !this.innerState.showPassword });
  }
}

function showMissing(text: string): void {
  void Toast.show(text, { warning: true });
}
