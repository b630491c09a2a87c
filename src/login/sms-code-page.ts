import { createRef } from "react";
import { BaseBlocPage } from "@/base-ui/pages/base-page";
import type { Bloc } from "@/bloc/bloc";
import { Colors } from "@/theme/colors";
import type { CountdownTimerView } from "./login-form";

/** A sign-in page that has an SMS code sent. When that fails, the next one needn't be waited for. */
export abstract class SmsCodePage<B extends Bloc<any>, P> extends BaseBlocPage<B, P> {
  protected readonly _countdownTimer = createRef<CountdownTimerView>();
  /** the state by which the BLoC tells of the failure */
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
