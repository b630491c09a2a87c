import { createRef } from "react";
import { BaseBlocPage } from "@/base-ui/pages/base-page";
import type { Bloc } from "@/bloc/bloc";
import { Colors } from "@/theme/colors";
import type { CountdownTimerView } from "./login-form";

/**
 * The base of sign-in pages with SMS codes. If sending fails, it ends the countdown, so that the user can try again.
 */
export abstract class SmsCodePage<B extends Bloc<any>, P> extends BaseBlocPage<B, P> {
  protected readonly _countdownTimer = createRef<CountdownTimerView>();
  /** the state that the BLoC emits if sending fails */
  protected abstract readonly sendFailed: abstract new (
    ...args: any[]
  ) => unknown;

  override getAppBarBottomLine(): boolean {
    return false;
  }
  override getBackgroundColor(): string {
    return Colors.white;
  }

  override componentDidMount(): void {
    super.componentDidMount();
    this.bloc.state
      .subscribe((state) => {
        if (state instanceof this.sendFailed) this._countdownTimer.current?.stop();
      })
      .addToDisposableBag(this);
  }
}
