import { host } from "@host";
import { BehaviorSubject, NEVER, skip, switchMap, timer } from "rxjs";
import { Disposable } from "@/common-base-module/disposable";

export interface KeyboardState {
  visible: boolean;
  /** in layout units */
  keyboardHeight: number;
}

export class KeyboardListener extends Disposable {
  readonly state = new BehaviorSubject<KeyboardState>({ visible: false, keyboardHeight: 0 });
  private readonly registration = host.on("keyboardVisibleChanged", (state: KeyboardState) => this.state.next(state));

  override dispose(): void {
    super.dispose();
    this.registration.remove();
    this.state.complete();
  }
}

/** A new subscriber gets the latest state at once. */
export const keyboardListener = new KeyboardListener().state;

/** Tells when the keyboard has gone for good: it also goes for a moment between two fields. */
export const keyboardPutAway = keyboardListener.pipe(
  // the first state is that of the page before
  skip(1),
  switchMap(({ visible }) => (visible ? NEVER : timer(300))),
);
