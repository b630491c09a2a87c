import { View } from "@host";
import type { ReactNode } from "react";
import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import config from "@/language/config";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";

interface AmountProps {
  /** what it does, for tests and screen readers */
  label: string;
  amount: number | undefined;
  /** the price before bargaining */
  regular?: number | undefined;
  /** with the sign of the currency */
  isSum?: boolean | undefined;
  onClick?: (() => void) | undefined;
}

/** An amount at the end of a row. It has the accent colour if it can be bargained. */
export function Amount({ label, amount, regular = amount, isSum, onClick }: AmountProps): ReactNode {
  const sign = isSum ? config.t("¥") : "";
  const style = TextStyles.t16NT1.copyWith({ color: onClick ? Colors.mainColor : Colors.T1 });
  return (
    <KivView
      airTestKey={label}
      style={{ minWidth: Sizes.dp64, minHeight: Sizes.dp44, justifyContent: "center", alignItems: "flex-end" }}
      onClick={onClick}
    >
      <KivText style={style}>{sign + KIVUtils.formatPrice(amount)}</KivText>
      {regular !== amount && (
        <KivText style={[TextStyles.t12NT3, { textDecorationLine: "line-through" }]}>
          {KIVUtils.formatPrice(regular)}
        </KivText>
      )}
    </KivView>
  );
}

interface RowProps {
  children: ReactNode;
  hasLine?: boolean | undefined;
}

export const FeeRow = ({ children, hasLine }: RowProps): ReactNode => (
  <View
    style={{ ...KIVStyles.rowAlignCenter, ...(hasLine && KIVStyles.topLine), minHeight: Sizes.dp44, gap: Sizes.dp12 }}
  >
    {children}
  </View>
);

interface FooterProps extends AmountProps {
  count: number;
  unit?: string | undefined;
  /** false: the employee may not see the amount */
  show?: boolean | undefined;
}

/** How much a prescription holds, and what it comes to. */
export const SingleBargainPrescriptionPriceFooter = ({
  count,
  unit = "种",
  show = true,
  ...amount
}: FooterProps): ReactNode => (
  <FeeRow hasLine>
    <KivText style={[TextStyles.t14NT2, { flex: 1 }]}>{`共${count}${unit}`}</KivText>
    {show && <Amount {...amount} isSum />}
  </FeeRow>
);
