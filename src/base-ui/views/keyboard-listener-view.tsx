import { View } from "@host";
import { createContext, type ReactNode } from "react";
import { type KeyboardState, keyboardListener } from "@/base-business/native/keyboard-listener";
import { BaseComponent } from "../base-component";

/** Shows its children only while the keyboard is away; hidden children lose their state. */
export class KeyboardListenerView extends BaseComponent<{
  shouldHide?: ((keyboardVisible: boolean) => boolean) | undefined;
  children?: ReactNode;
}> {
  private visible = false;

  override componentDidMount(): void {
    super.componentDidMount();
    keyboardListener
      .subscribe(({ visible }) => {
        if (visible === this.visible) return;
        this.visible = visible;
        this.requestRender();
      })
      .addToDisposableBag(this);
  }

  override render(): ReactNode {
    const { shouldHide, children } = this.props;
    if (shouldHide ? shouldHide(this.visible) : this.visible) return <View />;
    return <View style={{ overflow: "hidden" }}>{children}</View>;
  }
}

const AboveKeyboardContext = createContext(false);

/** As high as the keyboard: pushes up what stands above it. */
export class KeyboardListenerViewFillBlack extends BaseComponent {
  static override contextType = AboveKeyboardContext;
  private keyboard: KeyboardState = { visible: true, keyboardHeight: 0 };

  override componentDidMount(): void {
    super.componentDidMount();
    keyboardListener
      .subscribe((state) => {
        this.keyboard = state;
        this.requestRender();
      })
      .addToDisposableBag(this);
  }

  override render(): ReactNode {
    const { visible, keyboardHeight } = this.keyboard;
    const inTheWay = visible && this.context !== true;
    return <View style={{ height: inTheWay ? keyboardHeight : 0 }} />;
  }
}

/** Its children end where the keyboard begins. What they hold needn't make room for it a second time. */
export const AboveKeyboard = ({ children }: { children?: ReactNode }): ReactNode => (
  <>
    <AboveKeyboardContext value={true}>{children}</AboveKeyboardContext>
    <KeyboardListenerViewFillBlack />
  </>
);
