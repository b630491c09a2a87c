/*
 * Shows an amount on one line, with the sign and the currency smaller than the figure. The sign is
 * taken off the number so that it stands before the currency: for -12.5 the small text is "−" and
 * the currency sign, and `formatPrice` gets 12.5. Zero has no sign.
 */
import { Text } from "@host";
import type { ReactNode } from "react";
import config from "@/language/config";
import { Colors } from "@/theme/colors";
import { Sizes } from "@/theme/sizes";
import { FontFamilies, FontSizes } from "@/theme/text-styles";
import { KIVUtils } from "../utils/kiv-utils";

/** The total of a page, beside its main button. */
export const TotalAmount = ({
  amount,
  color = Colors.T1,
}: {
  amount: number;
  color?: string | undefined;
}): ReactNode => (
  <Text
    numberOfLines={1}
    style={{ fontFamily: FontFamilies.DINAlternate, fontSize: FontSizes.size24, lineHeight: Sizes.dp28, color }}
  >
    <Text style={{ fontSize: FontSizes.size16 }}>{`${amount < 0 ? "−" : ""}${config.t("¥")}`}</Text>
    {KIVUtils.formatPrice(Math.abs(amount))}
  </Text>
);
