import { View } from "@host";
import type { ReactNode } from "react";
import { KivText } from "@/base-ui/views/kiv-text";
import { TotalAmount } from "@/base-ui/views/total-amount";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { registrationFeeName } from "../data/revenue-records";
import { StatisticsUtils } from "../filter/statistics-utils";

/** The total at the top of a card, with a note whether it includes registration fees. */
export const TotalLine = ({
  amount = 0,
  isIncludeReg,
  feeName,
}: {
  amount: number | undefined;
  isIncludeReg: boolean;
  /** what the clinic calls them */
  feeName?: string | undefined;
}): ReactNode => (
  <View style={{ ...KIVStyles.rowAlignCenterSpaceBetween, paddingTop: Sizes.dp12 }}>
    <TotalAmount amount={amount} />
    {StatisticsUtils.containVisits() && (
      <KivText style={TextStyles.t14NT3}>{`${isIncludeReg ? "含" : "不含"}${feeName || registrationFeeName}`}</KivText>
    )}
  </View>
);
