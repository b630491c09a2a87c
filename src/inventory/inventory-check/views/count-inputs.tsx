/*
 * Renders one or two number inputs for a line and leads the user through them. The component keeps
 * no counts itself: each change goes to the owner through `onChange`, and the new value comes back
 * with the `line` prop. When an input loses the focus, a short timer decides whether to go on to
 * the pieces, to report that the line is finished, or to do nothing. The refs to both inputs serve
 * this step and also let the owner focus the line from outside.
 */
import { View } from "@host";
import { createRef, type ReactNode, type RefObject } from "react";
import { BaseComponent } from "@/base-ui/base-component";
import { NumberKeyboardBuilder } from "@/base-ui/keyboards/number-keyboard";
import { CustomInput } from "@/base-ui/text-input/custom-input";
import { KivTextInput } from "@/base-ui/text-input/kiv-text-input";
import { typedNumber } from "@/base-ui/text-input/typed-number";
import { KivText } from "@/base-ui/views/kiv-text";
import { stockCountFormat } from "@/inventory/data/stock-count-format";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import type { CheckTaskGoodItem, TypedCount } from "../data/check-task-good-item";
import { countFields } from "../data/count-texts";
import { settleMs } from "./book-stock-view";

interface Props {
  line: CheckTaskGoodItem;
  autoFocus?: boolean | undefined;
  error?: boolean | undefined;
  onChange: (count: TypedCount) => void;
  /** Called when the user leaves the last input. */
  onInputComplete?: () => void;
}

const keyboard = new NumberKeyboardBuilder();

/** Inputs for the counted packages and pieces. After the first one, the focus moves to the second. */
export class CountInputs extends BaseComponent<Props> {
  /**
   * Stays null for goods that are counted in pieces only, just as `pieces` does for goods counted
   * in packages only.
   */
  private readonly packages = createRef<CustomInput>();
  private readonly pieces = createRef<CustomInput>();
  private nextStep: ReturnType<typeof setTimeout> | undefined;

  /**
   * Focuses the first input there is, so for goods without a package input the pieces get the
   * focus.
   */
  focusPackageInput(): void {
    (this.packages.current ?? this.pieces.current)?._textInput?.focus();
  }

  override componentWillUnmount(): void {
    super.componentWillUnmount();
    // Otherwise a pending step could still call `onInputComplete` and move the focus after the
    // line has gone.
    clearTimeout(this.nextStep);
  }

  /**
   * Moves the focus to the next input, or calls `onInputComplete` after the last one. Does nothing if the user has
   * already tapped another input.
   */
  private leadOn(input: RefObject<CustomInput | null>): void {
    // If both inputs lose the focus within the delay, only the later blur decides what follows.
    clearTimeout(this.nextStep);
    // At the time of the blur it isn't known yet whether another input will take the focus, so the
    // check has to wait.
    this.nextStep = setTimeout(() => {
      if (KivTextInput.focusInput) return;
      if (input === this.packages && this.pieces.current) this.pieces.current._textInput?.focus();
      else this.props.onInputComplete?.();
    }, settleMs);
  }

  private renderInput(field: keyof TypedCount, unit: string | undefined, isFirst: boolean): ReactNode {
    const { line, autoFocus, error, onChange } = this.props;
    const input = field === "packageCount" ? this.packages : this.pieces;
    // The owner expects both counts at once, so the one not being edited is passed along. With 3
    // packages and 5 pieces, typing 7 pieces reports 3 and 7. The counts are read from the current
    // props at the time of typing, not from the `line` captured at rendering.
    const change = (text: string) => {
      const { packageCount, pieceCount } = this.props.line;
      onChange({ packageCount, pieceCount, [field]: typedNumber(text) });
    };
    return (
      <View accessibilityLabel={`实盘${unit ?? ""}数`} style={{ ...KIVStyles.rowAlignCenter, gap: Sizes.dp4 }}>
        <CustomInput
          ref={input}
          style={{ width: line.goods?.isChineseMedicine ? Sizes.dp96 : Sizes.dp64 }}
          value={line[field]?.toString()}
          autoFocus={autoFocus && isFirst}
          error={error}
          formatter={stockCountFormat(line.goods, unit)}
          customKeyboardBuilder={keyboard}
          onChange={change}
          onBlur={() => this.leadOn(input)}
        />
        <KivText style={TextStyles.t16NT2}>{unit}</KivText>
      </View>
    );
  }

  override render(): ReactNode {
    const { goods } = this.props.line;
    // The goods decide which inputs exist. The pieces count as the first input only if there are
    // no packages, so `autoFocus` applies to a single input.
    const { packages, pieces } = countFields(goods);
    return (
      <View style={{ ...KIVStyles.rowAlignCenter, gap: Sizes.dp8 }}>
        {packages && this.renderInput("packageCount", goods?.packageUnit, true)}
        {pieces && this.renderInput("pieceCount", goods?.pieceUnit, !packages)}
      </View>
    );
  }
}
