/*
 * Sets a new password for a mobile number that is proved with an SMS code. Input events update
 * `innerState` through `change`, which emits a copy for the page to draw. Submitting checks the
 * number, the code and the passwords in that order, stopping at the first fault, and only then
 * calls the user center. On success the page is closed with the number and country code as its
 * result, which the sign-in page puts into its own state.
 */
import { closePageOf } from "@/base-ui/navigator/close-page-of";
import { OneRequest } from "@/base-ui/toast/one-request";
import { Toast } from "@/base-ui/toast/toast";
import { ValidatorUtils } from "@/base-ui/utils/validator-utils";
import { actionEvent, BlocEvent } from "@/bloc/bloc";
import { WorkingStateBloc } from "@/bloc/working-state-bloc";
import { userCenter } from "@/user-center/user-center";
import { requestSmsCode } from "./sms-code";

/** The allowed length of a password, including both limits. */
export const LoginConst = {
  restPasswordMinLength: 6,
  resetPasswordMaxLength: 20,
};

/** The result for the sign-in page, which fills in the number. */
export interface PasswordReset {
  /**
   * The sign-in page spreads this object into its state, so both names have to stay equal to the
   * fields there. The number may differ from the one the page was opened with, as it can be
   * edited.
   */
  mobile: string;
  countryCode: string;
}

export class State {
  username = "";
  /**
   * Both passwords are undefined until typed. Submitting treats that like an empty text.
   */
  password1?: string;
  password2?: string;
  showPassword = false;
  countryCode = "86";
  verifyCode?: string;
  sendSMSError?: unknown;

  clone(): State {
    return Object.assign(new State(), this);
  }
}

/** Emitted once if the SMS code couldn't be sent. */
export class StateSendSMSFailed extends State {
  /**
   * Gives the current values another class, by which the page recognises the failure. `clone`
   * would return a plain `State` and lose that mark.
   */
  static fromState(state: State): StateSendSMSFailed {
    return Object.assign(new StateSendSMSFailed(), state);
  }
}

class _EventUpdateVerificationCode extends BlocEvent {
  constructor(readonly code: string) {
    super();
  }
}
class _EventSendVerificationCode extends BlocEvent {}
class _EventLoginWithWeChat extends BlocEvent {}
class _EventSubmit extends BlocEvent {}
class _EventUpdateUsername extends BlocEvent {
  constructor(readonly username: string) {
    super();
  }
}
class _EventUpdatePassword1 extends BlocEvent {
  constructor(readonly password1: string) {
    super();
  }
}
class _EventUpdatePassword2 extends BlocEvent {
  constructor(readonly password: string) {
    super();
  }
}
class _EventChangeShowPassword extends BlocEvent {}
class _EventUpdateMobileCountryCode extends BlocEvent {
  constructor(readonly code: string) {
    super();
  }
}

export class LoginPasswordResetPageBloc extends WorkingStateBloc<State> {
  protected readonly innerState = new State();
  /**
   * Keeps repeated taps on the submit button from sending a second reset while one is running.
   */
  private readonly reset = new OneRequest(this);

  constructor(
    mobile: string,
    /** the page to open after signing in with WeChat from here */
    readonly jumpUrl?: string,
    countryCode = "86",
  ) {
    super();
    // Field initialisers run right after `super()`, so `innerState` exists by now. Filling it in
    // directly needs no event, and the first rendering already shows the number.
    Object.assign(this.innerState, { username: mobile, countryCode });
  }

  requestUpdateVerificationCode(code: string) {
    return this.dispatch(new _EventUpdateVerificationCode(code));
  }
  requestSendVerificationCode() {
    return this.dispatch(new _EventSendVerificationCode());
  }
  requestLoginWithWeChat() {
    return this.dispatch(new _EventLoginWithWeChat());
  }
  requestSubmit() {
    return this.dispatch(new _EventSubmit());
  }
  requestUpdateUsername(username: string) {
    return this.dispatch(new _EventUpdateUsername(username));
  }
  requestUpdatePassword1(password: string) {
    return this.dispatch(new _EventUpdatePassword1(password));
  }
  requestUpdatePassword2(password: string) {
    return this.dispatch(new _EventUpdatePassword2(password));
  }
  requestChangeShowPassword() {
    return this.dispatch(new _EventChangeShowPassword());
  }
  requestUpdateMobileCountryCode(code: string) {
    return this.dispatch(new _EventUpdateMobileCountryCode(code));
  }

  private async *change(values: Partial<State>): AsyncIterable<State> {
    // Runs only when the returned iterable is consumed, which is why handlers return it.
    // `innerState` stays the same object throughout; listeners get copies.
    yield Object.assign(this.innerState, values).clone();
  }

  @actionEvent(_EventUpdateVerificationCode)
  protected _mapEventUpdateVerificationCode({ code }: _EventUpdateVerificationCode) {
    return this.change({ verifyCode: code });
  }

  @actionEvent(_EventSendVerificationCode)
  protected async *_mapEventSendVerificationCode(): AsyncIterable<State> {
    const { username, countryCode } = this.innerState;
    try {
      await requestSmsCode(username, countryCode, "resetPassword");
    } catch (error) {
      // The user has already seen the reason, so the failure ends here as a state and the dispatch
      // doesn't reject.
      this.innerState.sendSMSError = error;
      yield StateSendSMSFailed.fromState(this.innerState);
    }
  }

  @actionEvent(_EventLoginWithWeChat)
  protected _mapEventLoginWithWeChat(): void {
    void userCenter.loginWithWeChat(this.jumpUrl);
  }

  @actionEvent(_EventSubmit)
  protected async _mapEventSubmit(): Promise<void> {
    // Takes the values before the request starts. Input typed while it is running therefore
    // affects neither the request nor the number that is handed back.
    const { username, countryCode, verifyCode, password1, password2 } = this.innerState;
    if (!ValidatorUtils.validatePhoneNumber(username, false, countryCode)) return;
    if (!verifyCode) return warn("请输入验证码");
    // Only the first password is checked for its form: the second has to equal it, so the next
    // line covers it. The type guard also narrows `password1` to a string for the call below.
    if (!this._validPassword(password1, "新密码")) return;
    if (password1 !== password2) return warn("两次输入的密码不一致");
    const done = await this.reset.run("正在重置", () => userCenter.resetPassword(username, password1, verifyCode));
    // the employee may have left meanwhile
    if (!done || this.isDisposed) return;
    void Toast.show("密码已重置，请用新密码登录", { success: true });
    // `username` is renamed to `mobile` for the receiving page, and `satisfies` lets the compiler
    // check the shape of the result.
    closePageOf(this, { mobile: username, countryCode } satisfies PasswordReset);
  }

  /** Tells what is wrong with the password; `tips` names the input. */
  _validPassword(password: string | undefined, tips: string): password is string {
    // The order of the checks decides the message: three spaces are also too short, but are
    // reported as containing spaces. With limits of 6 and 20, 5 characters are refused, 6 and 20
    // pass, and 21 are refused.
    const { restPasswordMinLength: min, resetPasswordMaxLength: max } = LoginConst;
    let fault: string | undefined;
    if (!password) fault = `${tips}不能为空`;
    else if (password.includes(" ")) fault = "密码不能包含空格";
    else if (password.length < min || password.length > max) fault = `${tips}长度应介于 （${min}-${max}位）`;
    if (fault) warn(fault);
    return !fault;
  }

  @actionEvent(_EventUpdateUsername)
  protected _mapEventUpdateUsername({ username }: _EventUpdateUsername) {
    return this.change({ username });
  }

  @actionEvent(_EventUpdatePassword1)
  protected _mapEventUpdatePassword1({ password1 }: _EventUpdatePassword1) {
    return this.change({ password1 });
  }

  @actionEvent(_EventUpdatePassword2)
  protected _mapEventUpdatePassword2({ password }: _EventUpdatePassword2) {
    return this.change({ password2: password });
  }

  @actionEvent(_EventChangeShowPassword)
  protected _mapEventChangeShowPassword() {
    // The flag is negated when the handler is called, before `change` starts to run. One flag
    // serves both password inputs.
    return this.change({ showPassword: !this.innerState.showPassword });
  }

  @actionEvent(_EventUpdateMobileCountryCode)
  protected _mapEventUpdateMobileCountryCode({ code }: _EventUpdateMobileCountryCode) {
    return this.change({ countryCode: code });
  }
}

function warn(text: string): void {
  void Toast.show(text, { warning: true });
}
