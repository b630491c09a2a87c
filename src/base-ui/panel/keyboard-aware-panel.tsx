import { host, View } from "@host";
import type { ReactNode } from "react";
import { keyboardListener } from "@/base-business/native/keyboard-listener";
import { BaseComponent } from "../base-component";

export interface KeyboardAwarePanelProps {
  /** height of the panel while there is no keyboard */
  topMaskHeight: number;
  /** The share of the keyboard's height by which the panel shrinks. It moves up by the rest. */
  keyboardAdjustFactor: number;
  /** the least space above the panel while the keyboard is open */
  minSpaceWhenKeyboardShow: number;
  children?: ReactNode;
}

/** A sheet's content that shrinks and moves up for the keyboard, so that most of it stays visible. */
export class KeyboardAwarePanel extends BaseComponent<KeyboardAwarePanelProps> {
  private keyboardHeight = 0;

  override componentDidMount(): void {
    super.componentDidMount();
    keyboardListener
      .subscribe(({ visible, keyboardHeight }) => {
        this.keyboardHeight = visible ? keyboardHeight : 0;
        this.requestRender();
      })
      .addToDisposableBag(this);
  }

  private get height(): number {
    const { topMaskHeight, keyboardAdjustFactor, minSpaceWhenKeyboardShow } = this.props;
    const keyboard = this.keyboardHeight;
    if (!keyboard) return topMaskHeight;
    const room = host.window.height - keyboard - minSpaceWhenKeyboardShow;
    return Math.min(topMaskHeight - keyboard * keyboardAdjustFactor, room);
  }

  override render(): ReactNode {
    return <View style={{ height: this.height, flexShrink: 1 }}>{this.props.children}</View>;
  }
}
