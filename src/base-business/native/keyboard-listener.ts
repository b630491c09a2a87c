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

/** Emits when the keyboard stays closed: it also closes for a moment when the user goes from one field to the next. */
export const keyboardPutAway = keyboardListener.pipe(
  // the state at subscription still belongs to the page before
  skip(1),
  switchMap(({ visible }) => (visible ? NEVER : timer(300))),
);
