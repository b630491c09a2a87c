import { host, View } from "@host";
import type { ReactNode } from "react";
import { keyboardListener } from "@/base-business/native/keyboard-listener";
import { BaseComponent } from "../base-component";

export interface KeyboardAwarePanelProps {
  /** height of the panel while there is no keyboard */
  topMaskHeight: number;
  /** The share of the keyboard's height that the panel gives up. It moves up by the rest. */
  keyboardAdjustFactor: number;
  /** what stays free above the panel then */
  minSpaceWhenKeyboardShow: number;
  children?: ReactNode;
}

/** A sheet's content that makes room for the keyboard and still shows most of itself. */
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
