/*
 * Shows a dialog in which a price can be typed directly or worked out from a discount, and answers
 * with the result. The fields send what is typed to the bloc, whose state holds a base price and
 * an optional discount; rendering derives the price and its difference to the original from them.
 * A typed price replaces the base and clears the discount, while a discount leaves the base alone.
 * The caller learns of a new price only on confirmation, which closes the dialog with the derived
 * price.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { BaseBlocComponent } from "@/base-ui/base-component";
import { KivButton } from "@/base-ui/buttons/kiv-button";
import { DialogBuilder, showDialog } from "@/base-ui/dialog/dialog-builder";
import { DialogButtonBuilder } from "@/base-ui/dialog/dialog-buttons";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { CustomInput } from "@/base-ui/text-input/custom-input";
import { NumberOnlyFormatter, PrecisionLimitFormatter } from "@/base-ui/text-input/formatters";
import { KivTextInput } from "@/base-ui/text-input/kiv-text-input";
import { typedNumber } from "@/base-ui/text-input/typed-number";
import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import { KivText } from "@/base-ui/views/kiv-text";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { FontSizes, TextStyles } from "@/theme/text-styles";
import { ChargePayAdjustFeeDialogBloc } from "./charge-pay-adjust-fee-dialog-bloc";

export interface ChargePayAdjustFeeOptions {
  /** what the sheet costs without any bargain */
  receivableSrcPrice: number;
  /** the current price */
  currentPrice: number;
  /** Whether the input gets the focus. */
  inputAutoFocus?: boolean;
  /** names what the price is for, if it isn't the whole sheet */
  title?: string;
}

const twoDecimals = [NumberOnlyFormatter(), PrecisionLimitFormatter(2)];

/**
 * Puts the sign in front of the formatted absolute value, so -5 becomes "−5.00" and 10 becomes
 * "+10.00". Zero has no sign, and a missing amount is shown as a hyphen.
 */
function signed(amount: number | undefined): string {
  if (amount === undefined) return "-";
  const sign = amount < 0 ? "−" : amount > 0 ? "+" : "";
  return sign + KIVUtils.formatPrice(Math.abs(amount));
}

/** Sets another price, as an amount or as a discount. */
export class ChargePayAdjustFeeDialog extends BaseBlocComponent<
  ChargePayAdjustFeeDialogBloc,
  ChargePayAdjustFeeOptions
> {
  /**
   * Both prices go into the bloc here, once; later props don't reach it.
   */
  constructor(props: ChargePayAdjustFeeOptions) {
    super(props);
    this.bloc = new ChargePayAdjustFeeDialogBloc(props.receivableSrcPrice, props.currentPrice);
  }

  /** Answers the new price; nothing when the cashier leaves the old one. */
  static async show(options: ChargePayAdjustFeeOptions): Promise<number | undefined> {
    // Cancelling closes the dialog without a value, which becomes undefined here. The price is
    // wrapped in an object, so 0 is an answer of its own; callers must test for undefined and not
    // for falsiness.
    const answer = await showDialog<{ price: number }>(<ChargePayAdjustFeeDialog {...options} />);
    return answer?.price;
  }

  override renderContent(): ReactNode {
    const { feeAfterAdjust: price } = this.bloc.currentState;
    const { title = "整单议价" } = this.props;
    // While the price field is empty, the confirm button gets another text style and no handler,
    // so the dialog can't be confirmed without a number.
    const button = new DialogButtonBuilder()
      .appendButton({ text: "取消", textStyle: TextStyles.t16NT6, onClick: () => KIVNavigator.pop() })
      .appendButton(
        price === undefined
          ? { text: "确定", textStyle: TextStyles.t16NT3 }
          : { text: "确定", onClick: () => KIVNavigator.pop({ price }) },
      );
    return Object.assign(new DialogBuilder(), { title, content: this.renderFields(), button }).buildBox({
      titleToContentSpace: Sizes.dp16,
    });
  }

  /**
   * The discount applies to the base price and not to the result shown: from 195, typing 90 gives
   * 175.50, and changing it to 80 gives 156.00, not 80 % of 175.50. Emptying the discount field
   * counts as 100 %, so the base price returns. The button for the old price is also offered while
   * the price is empty, since the difference is then undefined and not 0.
   */
  private renderFields(): ReactNode {
    const amountStyle = { ...TextStyles.t16NT1, flex: 1, textAlign: "right", paddingRight: Sizes.dp10 } as const;
    const { receivablePrice, feeAfterAdjust, adjustFee } = this.bloc.currentState;
    return (
      <View style={{ gap: Sizes.dp4 }}>
        {this.renderRow("应收", <KivText style={amountStyle}>{KIVUtils.formatPrice(receivablePrice)}</KivText>)}
        {this.renderRow(
          "现价",
          <CustomInput
            value={feeAfterAdjust === undefined ? "" : KIVUtils.formatPrice(feeAfterAdjust)}
            formatter={twoDecimals}
            autoFocus={this.props.inputAutoFocus}
            style={{ flex: 1 }}
            onChange={(text) => this.bloc.requestUpdateFee(typedNumber(text))}
          />,
        )}
        {this._renderDiscountFeePanel()}
        {this.renderRow(
          "议价",
          <>
            {adjustFee !== 0 && this._buildExpandButton("恢复原价", () => this.bloc.requestUpdateFee(receivablePrice))}
            <KivText style={amountStyle}>{signed(adjustFee)}</KivText>
          </>,
        )}
      </View>
    );
  }

  private _buildExpandButton(title: string, onClick: () => void): ReactNode {
    return (
      <KivButton
        text={title}
        textStyle={TextStyles.t14NM}
        style={{
          height: Sizes.dp28,
          padding: 0,
          paddingHorizontal: Sizes.dp8,
          borderWidth: 1,
          borderColor: Colors.mainColor,
        }}
        onClick={() => {
          // Leaves the input first, because an input with the focus wouldn't show the new price.
          KivTextInput.focusInput?.blur();
          // For the old price this sets the base to `receivablePrice` and clears the discount, so
          // the difference becomes 0 and the button disappears.
          onClick();
        }}
      />
    );
  }

  private _renderDiscountFeePanel(): ReactNode {
    const { discount } = this.bloc.currentState;
    return this.renderRow(
      "折扣",
      <CustomInput
        value={discount === undefined ? "" : String(discount)}
        placeholder="9折输入90, 7.5折输入75"
        textStyle={discount === undefined && { fontSize: FontSizes.size14 }}
        formatter={twoDecimals}
        style={{ flex: 1 }}
        onChange={(text) => this.bloc.requestUpdateDiscount(typedNumber(text))}
      />,
      "%",
    );
  }

  /**
   * The fixed widths of label and unit make the values line up from row to row.
   */
  private renderRow(label: string, value: ReactNode, unit = "元"): ReactNode {
    return (
      <View style={{ ...KIVStyles.rowAlignCenter, height: Sizes.dp36 }}>
        <KivText style={{ ...TextStyles.t16NT2, width: Sizes.dp40 }}>{label}</KivText>
        <View style={{ ...KIVStyles.rowAlignCenter, flex: 1 }}>{value}</View>
        <KivText style={{ ...TextStyles.t16NT2, width: Sizes.dp24, textAlign: "right" }}>{unit}</KivText>
      </View>
    );
  }
}
