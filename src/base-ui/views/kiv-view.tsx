import { type HostNode, type HostTouchEvent, View, type ViewProps } from "@host";
import { Children, Component, createRef, isValidElement, type ReactNode } from "react";
import { userSteps } from "@/common-base-module/user-steps";
import { flattenStyles } from "@/theme/kiv-styles";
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

/** The base view for everything that can be tapped. */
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

  override render(): ReactNode {
    const { onClick, continuousClick, blurTextInputWhenClick, airTestKey, style, ...rest } = this.props;
    const tappable = onClick || blurTextInputWhenClick;
    return (
      <View
        {...rest}
        ref={this.node}
        style={Array.isArray(style) ? flattenStyles(style) : style}
        onClick={tappable ? this._onClick : undefined}
        accessibilityLabel={
          rest.accessibilityLabel ?? airTestKey ?? (tappable ? findFirstText(rest.children) : undefined)
        }
      />
    );
  }
}
