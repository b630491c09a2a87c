import { type HostNode, type HostTouchEvent, host, type Style, View, type ViewProps } from "@host";
import { Children, Component, createRef, isValidElement, type ReactNode } from "react";
import { userSteps } from "@/common-base-module/user-steps";
import { Colors } from "@/theme/colors";
import { flattenStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { focusedInput } from "../text-input/focused-input";
import { Const } from "../utils/const";

export interface KivViewProps extends Omit<ViewProps, "ref" | "onClick"> {
  onClick?: ((event: HostTouchEvent) => void) | undefined;
  /** accepts every tap, for keys and steppers */
  continuousClick?: boolean | undefined;
  blurTextInputWhenClick?: boolean | undefined;
  /** the name by which tests and screen readers find the view; by default its first text */
  airTestKey?: string | undefined;
}

/**
 * Makes a function that refuses a tap too soon after the last one, since a double tap must not open two pages. Refused
 * taps count as the last one too.
 */
export function clickGate() {
  let lastClickTime: number | undefined;
  return (continuousClick = false): boolean => {
    const now = Date.now();
    const accepted = continuousClick || lastClickTime === undefined || now - lastClickTime > Const.clickDebounceTime;
    lastClickTime = now;
    return accepted;
  };
}

/** shared by all views of the client */
export const acceptsClick = clickGate();

function findFirstText(children: ReactNode): string | undefined {
  let found: string | undefined;
  Children.forEach(children, (child) => {
    if (found !== undefined) return;
    if (typeof child === "string") found = child || undefined;
    else if (isValidElement<{ children?: ReactNode }>(child)) found = findFirstText(child.props.children);
  });
  return found;
}

/** A finger that scrolls is on its way after this time. Without it, every row below the finger would flash up. */
const restTime = 50;
/** What is higher isn't a row or a button, but a whole page or the mask around a dialog. */
const maxPressedHeight = Sizes.dp160;

/** The event of the press in progress. The innermost view gets it first. */
let lastPress: HostTouchEvent | undefined;

/** The base view for everything that can be tapped. It shows that it is pressed, unless it handles touches itself. */
export class KivView<P extends KivViewProps = KivViewProps, S = object> extends Component<P, S> {
  private readonly node = createRef<HostNode>();
  protected readonly acceptsClick: typeof acceptsClick = acceptsClick;

  get hostNode(): HostNode | null {
    return this.node.current;
  }

  protected readonly _onClick = (event: HostTouchEvent): void => {
    if (this.props.blurTextInputWhenClick) focusedInput.current?.blur();
    if (!this.acceptsClick(this.props.continuousClick)) return;
    userSteps.tapped();
    this.props.onClick?.(event);
  };

  private pressTimer: ReturnType<typeof setTimeout> | undefined;
  private pressedLook: Style | undefined;

  private readonly press = (event: HostTouchEvent): void => {
    const { onTouchDown } = this.props;
    const isInnermost = event !== lastPress;
    lastPress = event;
    onTouchDown?.(event);
    if (isInnermost && !onTouchDown) this.pressTimer = setTimeout(() => void this.showPress(), restTime);
  };

  private async showPress(): Promise<void> {
    const { width, height } = await host.measureInWindow(this);
    if (this.pressTimer === undefined || height > maxPressedHeight) return;
    const isRow = width > host.window.width * 0.98;
    this.pressedLook = isRow ? { backgroundColor: Colors.buttonPressed } : { opacity: 0.6 };
    this.forceUpdate();
  }

  private endPress(): void {
    clearTimeout(this.pressTimer);
    this.pressTimer = undefined;
    if (!this.pressedLook) return;
    this.pressedLook = undefined;
    this.forceUpdate();
  }

  private readonly release = (event: HostTouchEvent): void => {
    this.props.onTouchEnd?.(event);
    this.endPress();
  };
  private readonly cancel = (event: HostTouchEvent): void => {
    this.props.onTouchCancel?.(event);
    this.endPress();
  };

  override componentWillUnmount(): void {
    clearTimeout(this.pressTimer);
    this.pressTimer = undefined;
  }

  override render(): ReactNode {
    const { onClick, continuousClick, blurTextInputWhenClick, airTestKey, style, ...rest } = this.props;
    const tappable = onClick || blurTextInputWhenClick;
    const isPressable = onClick || this.pressTimer !== undefined;
    const look = Array.isArray(style) ? flattenStyles(style) : (style as Style | undefined);
    return (
      <View
        {...rest}
        {...(isPressable && { onTouchDown: this.press, onTouchEnd: this.release, onTouchCancel: this.cancel })}
        ref={this.node}
        style={this.pressedLook ? { ...look, ...this.pressedLook } : look}
        onClick={tappable ? this._onClick : undefined}
        accessibilityLabel={
          rest.accessibilityLabel ?? airTestKey ?? (tappable ? findFirstText(rest.children) : undefined)
        }
      />
    );
  }
}
