/*
 * Draws check boxes that keep their own checked state but give way to a new value from the owner.
 * A tap runs `toggle`, which stores the flipped value and reports it; `getDerivedStateFromProps`
 * then decides at each render whether the stored value stands. The group variants inherit all this
 * and change just the mark or the filling, through `renderCheckIcon` and `isFilled`.
 */
import { type StyleProp, View } from "@host";
import type { ReactNode } from "react";
import { Colors } from "@/theme/colors";
import type { IconName } from "@/theme/icon-glyphs";
import { flattenStyles, KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { BaseComponent } from "../base-component";
import { IconFontView } from "../views/icon-font";
import { KivText } from "../views/kiv-text";
import { KivView } from "../views/kiv-view";
import { TouchArea } from "./touch-area";

export interface KivCheckboxProps {
  check?: boolean | undefined;
  /** false: taps don't change it */
  enable?: boolean | undefined;
  /**
   * The side of the box. The mark inside keeps its size of dp14.
   */
  size?: number | undefined;
  text?: string | undefined;
  textStyle?: StyleProp;
  /** the colour behind the tick */
  checkIconBgColor?: string | undefined;
  /**
   * Colours the mark and the border of a checked box, or its filling when it is a filled one. It
   * is used for a disabled box too.
   */
  checkColor?: string | undefined;
  style?: StyleProp;
  onChange?: ((checked: boolean) => void) | undefined;
}

/**
 * Adds the status of a group, which the base class must know because its
 * `getDerivedStateFromProps` serves the subclasses too.
 */
type GroupCheckboxProps = KivCheckboxProps & { checkStatus?: IndeterminateCheckboxStatus | undefined };

interface CheckboxState {
  /**
   * What is drawn. The other two fields just remember the owner's last values, to notice a change.
   */
  _checked?: boolean;
  /** the value last given by the owner */
  check?: boolean;
  checkStatus?: IndeterminateCheckboxStatus | undefined;
}

/** A square box with its label. Taps change it until its owner passes another value. */
export class KivCheckbox<P extends KivCheckboxProps = KivCheckboxProps> extends BaseComponent<P, CheckboxState> {
  /**
   * React also calls this after `toggle` sets the state; null then keeps the tapped value.
   * Example: the owner passes false, a tap makes `_checked` true, and another render with false
   * leaves it true. When the owner passes true and later false, the box is cleared.
   */
  static getDerivedStateFromProps(
    { check = false, checkStatus }: GroupCheckboxProps,
    state: CheckboxState,
  ): CheckboxState | null {
    // compare both: when a group goes from partly to fully checked, `check` stays the same
    return check === state.check && checkStatus === state.checkStatus ? null : { check, checkStatus, _checked: check };
  }

  /**
   * Must not hold `check` yet: undefined differs from the first true or false, so the first render
   * takes over the owner's value.
   */
  override state: CheckboxState = {};

  /**
   * Flips what is drawn, not the `check` prop, so repeated taps alternate even if the owner never
   * passes the value back.
   */
  private readonly toggle = (): void => {
    const _checked = !this.state._checked;
    this.setState({ _checked });
    this.props.onChange?.(_checked);
  };

  renderCheckIcon(): ReactNode {
    return this.mark(this.state._checked ? "Positive_Selected" : undefined);
  }

  /** Whether a checked box is filled with the colour and has a white tick. */
  protected readonly isFilled: boolean = false;

  /**
   * Without a name the box stays empty. On a filled box the mark is white, since `markColor` is
   * then the colour behind it.
   */
  protected mark(name: IconName | undefined): ReactNode {
    const color = this.isFilled ? Colors.white : this.markColor();
    return name ? <IconFontView name={name} size={Sizes.dp14} color={color} /> : <View />;
  }

  /**
   * A colour from the caller wins; otherwise it depends on whether the box is enabled.
   */
  private markColor(): string {
    const { checkColor, enable = true } = this.props;
    return checkColor ?? (enable ? Colors.mainColor : Colors.bdColor);
  }

  /**
   * The filling comes after `checkIconBgColor` and so replaces it while a filled box is checked.
   * With a label the touch area grows only in height, because a width of dp44 gives `TouchArea`
   * nothing to add; the row is the target there.
   */
  override render(): ReactNode {
    const { enable = true, size = Sizes.dp16, text, textStyle, checkIconBgColor, style } = this.props;
    return (
      <KivView
        style={{ ...KIVStyles.rowAlignCenter, ...flattenStyles(style) }}
        onClick={enable ? this.toggle : undefined}
      >
        <View
          style={{
            ...KIVStyles.centerChild,
            width: size,
            height: size,
            borderRadius: Sizes.dp3,
            borderWidth: 1,
            borderColor: this.state._checked ? this.markColor() : Colors.P1,
            backgroundColor: checkIconBgColor ?? (enable ? Colors.white : Colors.whiteSmoke),
            ...(this.isFilled && this.state._checked && { backgroundColor: this.markColor() }),
          }}
        >
          {this.renderCheckIcon()}
        </View>
        {text !== undefined && (
          <KivText style={[TextStyles.t16NT1, { marginLeft: Sizes.dp8 }, textStyle]}>{text}</KivText>
        )}
        {enable && <TouchArea width={text ? Sizes.dp44 : size} height={size} />}
      </KivView>
    );
  }
}

export enum IndeterminateCheckboxStatus {
  none = 0,
  some = 1,
  all = 2,
}

/** The check box of a group, which also shows when only some members are checked. */
export class KivIndeterminateCheckbox extends KivCheckbox<GroupCheckboxProps> {
  /**
   * The mark needs both values: a checked box with `some` shows the minus, an unchecked one shows
   * nothing whatever its status. A tap flips `_checked` alone, so on an empty group the tick
   * appears once the owner passes `check` true with `all`.
   */
  override renderCheckIcon(): ReactNode {
    const marks: Partial<Record<IndeterminateCheckboxStatus, IconName>> = {
      [IndeterminateCheckboxStatus.all]: "Positive_Selected",
      [IndeterminateCheckboxStatus.some]: "Minus",
    };
    const { checkStatus = IndeterminateCheckboxStatus.none } = this.props;
    return this.mark(this.state._checked ? marks[checkStatus] : undefined);
  }
}

/** `KivIndeterminateCheckbox` as a filled box. */
export class KivIndeterminateNewCheckbox extends KivIndeterminateCheckbox {
  /**
   * The base class reads this while rendering, after the fields are set, so overriding the field
   * is enough.
   */
  protected override readonly isFilled = true;
}
