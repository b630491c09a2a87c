import type { ReactNode } from "react";
import { NumberKeyboardBuilder } from "@/base-ui/keyboards/number-keyboard";
import { CustomInput } from "@/base-ui/text-input/custom-input";
import { NumberOnlyFormatter, PrecisionLimitFormatter } from "@/base-ui/text-input/formatters";
import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import { pxToDp } from "@/base-ui/utils/ui-utils";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { TextStyles } from "@/theme/text-styles";

export const priceWidth = pxToDp(84);

interface Props {
  /** the name of the price, for tests and screen readers */
  label: string;
  price: number | undefined;
  decimals?: number;
  width?: number;
  /** Whether leaving the input requests the shown price even if it wasn't changed. */
  isAlwaysAsked?: boolean;
  /** called with a new price after typing; without it the price can't be changed */
  onChange?: ((price: number) => void) | undefined;
}

/** A price that can be changed by typing. */
export function PriceInput(props: Props): ReactNode {
  const { label, price = 0, decimals = 2, width = priceWidth, isAlwaysAsked, onChange } = props;
  const text = decimals > 2 ? KIVUtils.paddingMoney(price) : KIVUtils.formatPrice(price);
  if (!onChange) return <KivText style={[TextStyles.t16NT1, { width, textAlign: "right" }]}>{text}</KivText>;
  const leave = (typed: string) => {
    const wish = Number.parseFloat(typed);
    if (!Number.isNaN(wish) && (isAlwaysAsked || wish !== Number(text))) onChange(wish);
  };
  return (
    <KivView airTestKey={label}>
      <CustomInput
        value={text}
        style={{ width }}
        customKeyboardBuilder={new NumberKeyboardBuilder()}
        formatter={[NumberOnlyFormatter(), PrecisionLimitFormatter(decimals)]}
        onBlur={leave}
      />
    </KivView>
  );
}
