/*
 * Stacks the warnings of a charge sheet above one another, as read from the BLoC's current state.
 * The conditions are independent, so several bars can show at once, and those that can be tapped
 * call the BLoC method that deals with their cause.
 */
import type { ReactNode } from "react";
import { errorSummary } from "@/base-business/error-text";
import { HintBar } from "@/base-ui/views/hint-bar";
import { KIVApiError } from "@/net/api-errors";
import { adjustmentOf } from "../../data/charge-requests";
import { ChargeAbnormalTips } from "../../pay/charge-abnormal-tips";
import { useSheetBloc } from "./sheet-context";

/** Hints that the cashier needs before going on. */
export function SheetHints(): ReactNode {
  const bloc = useSheetBloc();
  const state = bloc.currentState;
  const { detailData: sheet, lockHint, isOutdated, isOperating, calculateChargeError } = state;
  // A failed price calculation can give two bars. Retrying is offered for whatever error is set,
  // while cancelling the bargain also needs a KIVApiError and a sheet with an adjustment other
  // than 0.
  return (
    <>
      <HintBar text={lockHint} />
      {isOutdated && !isOperating && <HintBar text="收费单已在别处修改，点击刷新" onClick={() => bloc.requestLoad()} />}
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
        <HintBar isError text="计算费用失败，点击重试" onClick={() => bloc.requestCalculatePrice()} />
      )}
      {/* trying again doesn't help if the bargained reduction is higher than the price */}
      {calculateChargeError instanceof KIVApiError && !!sheet && !!adjustmentOf(sheet) && (
        <HintBar
          text={`${errorSummary(calculateChargeError)}，点击取消议价`}
          onClick={() => bloc.requestCancelAdjustmentFee()}
        />
      )}
    </>
  );
}
