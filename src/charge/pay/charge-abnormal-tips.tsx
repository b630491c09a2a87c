import type { ReactNode } from "react";
import { RightArrowView } from "@/base-ui/views/icon-font";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";

export interface ChargeAbnormalTipsProps {
  /** Whether the social insurance's payments have failed, which are settled in another way than others. */
  isShebaoAbnormal: boolean;
  /** Whether it was a refund that failed. */
  isRefund?: boolean | undefined;
  onClick(): void;
}

/** A warning at the top of a charge sheet with a failed payment. */
export const ChargeAbnormalTips = ({ isShebaoAbnormal, isRefund, onClick }: ChargeAbnormalTipsProps): ReactNode => (
  <KivView
    style={{
      ...KIVStyles.rowAlignCenter,
      height: Sizes.dp44,
      paddingHorizontal: Sizes.dp20,
      backgroundColor: Colors.Y4,
    }}
    onClick={onClick}
  >
    <KivText style={[TextStyles.t14NY1, { flex: 1 }]}>
      {`${isShebaoAbnormal ? "医保" : ""}${isRefund ? "退费" : "支付"}异常，点击处理`}
    </KivText>
    <RightArrowView color={Colors.Y2} />
  </KivView>
);
