/*
 * Lets the cashier replace the mode of payments on a bottom panel and answers with edited copies.
 * A tap on a correctable row runs `choose`, which loads the modes, offers the permitted ones and
 * writes the choice into the copy. The bottom bar looks at those same copies to decide whether
 * there is anything to finish. `finish` then asks for a remark and closes the panel with both.
 * Nothing is sent to the service here except the query for the modes, so applying the correction
 * is up to the caller.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { BaseComponent } from "@/base-ui/base-component";
import { ShowInputDialog } from "@/base-ui/dialog/input-dialog";
import { closePageOf } from "@/base-ui/navigator/close-page-of";
import { showBottomPanel } from "@/base-ui/sheet/bottom-panel";
import { showOptionsBottomSheet } from "@/base-ui/sheet/options-sheet";
import { BottomSheetHelper } from "@/base-ui/sheet/sheet-bars";
import { OneRequest } from "@/base-ui/toast/one-request";
import { Toast } from "@/base-ui/toast/toast";
import { ToolBar, ToolBarButtonStyle1 } from "@/base-ui/tool-bar/tool-bar";
import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import { pxToDp } from "@/base-ui/utils/ui-utils";
import { RightArrowView } from "@/base-ui/views/icon-font";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { SafeAreaBottomView } from "@/base-ui/views/safe-area-view";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { ChargeAgent } from "../data/charge-agent";
import { isBoundPayMethod } from "../data/charge-codes";
import type { ChargePayModeConfigs } from "../data/charge-settings";
import type { ChargeTransaction } from "../data/payment/payment-records";

/**
 * Contains all payments that were passed in, not just the corrected ones.
 */
export interface PayModeCorrection {
  chargeComment: string;
  /** a corrected payment has its new mode in `changePayMode` */
  chargeTransactions: ChargeTransaction[];
}

/**
 * Whether the payment mode can be corrected. That is only possible for modes that the cashier entered by hand, and as
 * long as the money wasn't refunded.
 */
export const canCorrect = (payment: ChargeTransaction): boolean => {
  const { payMode, thirdPartyPayTransactionId, isPaidback, isRefunded } = payment;
  // All four conditions must hold. A mode that is free in itself is still fixed if the payment has
  // a `thirdPartyPayTransactionId`.
  return !isBoundPayMethod(payMode) && !thirdPartyPayTransactionId && !isPaidback && !isRefunded;
};

/** Corrects the payment modes of a sheet. */
export class ChargeDetailPaymentMethodDialog extends BaseComponent<{ chargeTransactions: ChargeTransaction[] }> {
  /**
   * Copies, because `choose` writes into the payments. Otherwise the caller's own objects would
   * change even if the cashier closes the panel without finishing.
   */
  private readonly chargeTransactions = this.props.chargeTransactions.map((payment) => JsonMapper.copy(payment));
  private readonly request = new OneRequest();

  /** Answers copies of the payments, with the modes that were chosen and a remark. */
  static show(options: { chargeTransactions: ChargeTransaction[] }): Promise<PayModeCorrection | undefined> {
    return showBottomPanel<PayModeCorrection>(<ChargeDetailPaymentMethodDialog {...options} />, {
      topMaskHeight: pxToDp(313),
    });
  }

  private async choose(payment: ChargeTransaction): Promise<void> {
    // Stays undefined if loading fails. The method then goes on to the check for an empty list and
    // ends there, after the toast.
    let modes: ChargePayModeConfigs[] | undefined;
    try {
      modes = await this.request.load("正在加载", () => ChargeAgent.getPayModes());
    } catch {
      void Toast.show("收款方式加载失败，请重试", { warning: true });
    }
    // The same test as in `canCorrect`, so a payment can't be moved to a mode from which it
    // couldn't be corrected again.
    const free = modes?.filter(({ type }) => !isBoundPayMethod(type)) ?? [];
    if (free.length === 0) return;
    // A correction made before takes precedence, so that opening the options again shows the
    // latest choice and not the recorded mode.
    const current = payment.changePayMode ?? payment.payMode;
    // The sheet answers with a list of indexes, or with nothing, for which the empty list leaves
    // `index` undefined. If the current mode isn't among the free ones, `findIndex` gives -1,
    // which matches no option.
    const [index] =
      (await showOptionsBottomSheet({
        title: "收款方式",
        options: free.map(({ name = "" }) => name),
        initialSelectIndexes: [free.findIndex(({ type }) => type === current)],
      })) ?? [];
    // Compared with undefined because 0 is a valid index: it is the first option.
    const chosen = index === undefined ? undefined : free[index];
    if (!chosen) return;
    // Choosing the recorded mode withdraws the correction. For a payment recorded as A, choosing B
    // stores B and its name; choosing A afterwards clears both fields, and the payment counts as
    // unchanged.
    const isOther = chosen.type !== payment.payMode;
    Object.assign(payment, {
      changePayMode: isOther ? chosen.type : undefined,
      changePayModeName: isOther ? chosen.name : undefined,
    });
    // The copies aren't React state, so changing them doesn't redraw the row or the bottom bar by
    // itself.
    this.requestRender();
  }

  /** Answers with the cashier's remark; undefined if he cancels. */
  showFinishPayDialog(): Promise<string | undefined> {
    return ShowInputDialog.show({ title: "确认修改收款方式？", placeholder: "备注（选填）", maxLength: 100 });
  }

  private readonly finish = async (): Promise<void> => {
    const chargeComment = await this.showFinishPayDialog();
    // Only undefined means cancelled. The remark is optional, so an empty one goes on. After
    // cancelling, the panel stays open and keeps the corrections.
    if (chargeComment === undefined) return;
    const { chargeTransactions } = this;
    // `satisfies` has the compiler check the answer against the type that `show` promises.
    closePageOf(this, { chargeComment, chargeTransactions } satisfies PayModeCorrection);
  };

  override render(): ReactNode {
    return (
      <View style={{ flex: 1, backgroundColor: Colors.white }}>
        {BottomSheetHelper.createTitleBar("修改收款方式")}
        <KivScrollView style={{ flex: 1 }}>
          {this.chargeTransactions.map((payment) => this.renderCardItem(payment))}
        </KivScrollView>
        {this.creatBottomBar()}
        <SafeAreaBottomView />
      </View>
    );
  }

  renderCardItem(payment: ChargeTransaction): ReactNode {
    const { id, payModeDisplayName, changePayModeName, created, amount = 0 } = payment;
    // Fixed payments are listed as well, but greyed out, without a click handler or an arrow.
    const isFree = canCorrect(payment);
    // A corrected row shows the recorded mode with the new one beside it. The box around the arrow
    // has a fixed width, so the amounts line up whether or not there is an arrow.
    return (
      <KivView
        key={id}
        style={{ ...KIVStyles.rowAlignCenter, height: pxToDp(68), gap: Sizes.dp12, paddingHorizontal: Sizes.dp16 }}
        onClick={isFree ? () => void this.choose(payment) : undefined}
      >
        <View style={{ flex: 1 }}>
          <View style={{ ...KIVStyles.rowAlignCenter, gap: Sizes.dp8 }}>
            <KivText style={isFree ? TextStyles.t16NT1 : TextStyles.t16NT3}>{payModeDisplayName}</KivText>
            {changePayModeName && <KivText style={TextStyles.t16NM}>{`改为${changePayModeName}`}</KivText>}
          </View>
          <KivText style={TextStyles.t14NT3}>{created?.format("yyyy-MM-dd HH:mm")}</KivText>
        </View>
        <KivText style={isFree ? TextStyles.t16NT1 : TextStyles.t16NT3}>{KIVUtils.formatSigned(amount)}</KivText>
        <View style={{ width: Sizes.dp16 }}>{isFree && <RightArrowView />}</View>
      </KivView>
    );
  }

  creatBottomBar(): ReactNode {
    // One corrected payment is enough. As `choose` resets the field to undefined, withdrawing the
    // last correction takes the button's handler away again.
    const isChanged = this.chargeTransactions.some(({ changePayMode }) => changePayMode !== undefined);
    return (
      <ToolBar>
        <ToolBarButtonStyle1 text="完成" onClick={isChanged ? this.finish : undefined} />
      </ToolBar>
    );
  }
}
