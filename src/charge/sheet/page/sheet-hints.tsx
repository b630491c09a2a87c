import type { ReactNode } from "react";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { Colors } from "@/theme/colors";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { ChargeAbnormalTips } from "../../pay/charge-abnormal-tips";
import { useSheetBloc } from "./sheet-context";

/** What the cashier has to know before he goes on. */
export function SheetHints(): ReactNode {
  const bloc = useSheetBloc();
  const state = bloc.currentState;
  const { detailData: sheet, lockHint, isOutdated, calculateChargeError } = state;
  return (
    <>
      {lockHint ? <Hint text={lockHint} /> : null}
      {isOutdated && <Hint text="收费单已在别处修改，点击刷新" onClick={() => bloc.requestLoad()} />}
      {sheet?.isSheBaoAbnormal && (
        <ChargeAbnormalTips
          isShebaoAbnormal
          isRefund={state.shebaoRefundException}
          onClick={() => bloc.requestHandleChargeAbnormal(true)}
        />
      )}
      {sheet?.isNotSheBaoAbnormal && (
        <ChargeAbnormalTips isShebaoAbnormal={false} onClick={() => bloc.requestHandleChargeAbnormal(false)} />
      )}
      {calculateChargeError !== undefined && (
        <Hint isError text="计算费用失败，点击重试" onClick={() => bloc.requestCalculatePrice()} />
      )}
    </>
  );
}

const Hint = ({ text, isError, onClick }: { text: string; isError?: boolean; onClick?: () => void }): ReactNode => (
  <KivView
    style={{
      minHeight: onClick ? Sizes.dp44 : undefined,
      justifyContent: "center",
      paddingHorizontal: Sizes.dp20,
      paddingVertical: Sizes.dp8,
      backgroundColor: isError ? Colors.white : Colors.Y4,
    }}
    onClick={onClick}
  >
    <KivText style={isError ? [TextStyles.t14NR2, { textAlign: "center" }] : TextStyles.t14NY1}>{text}</KivText>
  </KivView>
);
