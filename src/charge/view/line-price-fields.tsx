/*
 * Draws two number fields for a line, one for its discount and one for its total price, and
 * reports a change when a field is left. Neither field works out the other; both show what the
 * parent hands down.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { NumberKeyboardBuilder } from "@/base-ui/keyboards/number-keyboard";
import { CustomInput } from "@/base-ui/text-input/custom-input";
import { NumberOnlyFormatter, PrecisionLimitFormatter } from "@/base-ui/text-input/formatters";
import { typedNumber } from "@/base-ui/text-input/typed-number";
import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import { pxToDp } from "@/base-ui/utils/ui-utils";
import { KivText } from "@/base-ui/views/kiv-text";
import { NumberUtils } from "@/common-base-module/number-utils";
import config from "@/language/config";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";

interface LinePriceFieldsProps {
  /** in percent of the regular price */
  ratio: number;
  price: number;
  /**
   * Gets the percentage as typed: 90 means 90 % of the regular price.
   */
  onDiscountChanged(discount: number): void;
  onTotalPriceChanged(totalPrice: number): void;
}

/** Inputs for another price of a line, as a discount or as an amount. */
export const LinePriceFields = (props: LinePriceFieldsProps): ReactNode => (
  <View style={{ ...KIVStyles.rowAlignCenter, height: Sizes.dp44, gap: Sizes.dp8 }}>
    <NumberField
      title="折扣"
      unit="%"
      value={NumberUtils.formatMaxFixed(props.ratio)}
      onChanged={props.onDiscountChanged}
    />
    <NumberField
      title={`总价 ${config.t("¥")}`}
      value={KIVUtils.formatPrice(props.price)}
      onChanged={props.onTotalPriceChanged}
    />
  </View>
);

interface NumberFieldProps {
  title: string;
  value: string;
  unit?: string;
  /** Called when the field is left with another number. */
  onChanged: (value: number) => void;
}

/**
 * Nothing is reported while typing, so the line isn't repriced at 9 on the way to 90.
 */
const NumberField = ({ title, value, unit, onChanged }: NumberFieldProps): ReactNode => (
  <>
    <KivText style={TextStyles.t14NT2}>{title}</KivText>
    <CustomInput
      value={value}
      unit={unit}
      selectTextOnFocus
      customKeyboardBuilder={new NumberKeyboardBuilder()}
      formatter={[NumberOnlyFormatter(), PrecisionLimitFormatter(2)]}
      style={{ width: pxToDp(88), marginRight: Sizes.dp12 }}
      onBlur={(text) => {
        const typed = typedNumber(text);
        // An empty field reports nothing, but 0 is passed on. The number is compared with the
        // shown text and not with the exact value: "95.00" left as it is equals 95 and is no
        // change, so merely passing through a field doesn't replace a price by its rounded
        // display.
        if (typed !== undefined && typed !== Number(value)) onChanged(typed);
      }}
    />
  </>
);
