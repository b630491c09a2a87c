/*
 * Shows the payments, refunds and corrections of a bill in a bottom panel and lets an employee
 * with the permission correct payment modes. The bill passed in by the opener is only the starting
 * point: what is drawn comes from the component's state, which is replaced when a message about
 * this bill arrives and patched with the service's reply after a correction. A correction also
 * calls onChange, from which show builds the answer it gives its caller once the panel is done.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { catchError, EMPTY, filter, from, switchMap } from "rxjs";
import { errorSummary } from "@/base-business/error-text";
import { onlineMessageManager } from "@/base-business/online-message/online-message-manager";
import { BaseComponent } from "@/base-ui/base-component";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { showBottomPanel } from "@/base-ui/sheet/bottom-panel";
import { BottomSheetHelper } from "@/base-ui/sheet/sheet-bars";
import { OneRequest } from "@/base-ui/toast/one-request";
import { Toast } from "@/base-ui/toast/toast";
import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import { pxToDp } from "@/base-ui/utils/ui-utils";
import { IconFontView, RightArrowView } from "@/base-ui/views/icon-font";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { SafeAreaBottomView } from "@/base-ui/views/safe-area-view";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { newsOf } from "@/bloc/page-news";
import { assignPresent } from "@/common-base-module/merge";
import { TimeUtils } from "@/common-base-module/time-utils";
import { subtract } from "@/data/goods/quantities";
import { joinTexts } from "@/outpatient/data/medicine/usage-text";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { ChargeAgent } from "../data/charge-agent";
import type { ChargeInvoiceDetailData } from "../data/charge-records";
import { ChargeDetailPaymentMethodDialog, canCorrect } from "../pay/charge-detail-payment-method-dialog";
import type { TransactionOptions } from "./bloc/sheet-pages";

interface State {
  /**
   * Limited to the fields that are drawn, so that a whole bill from the service fits as well as a
   * patched copy.
   */
  sheet: Pick<
    ChargeInvoiceDetailData,
    "chargeSheetSummary" | "chargeTransactions" | "chargeActions" | "changePayModeRecords"
  >;
  /** Whether the single payments are shown. */
  isExpanded: boolean;
}

const money = KIVUtils.formatSigned;
const timeOf = (time: Date | undefined): string => TimeUtils.formatDate(time, "yyyy-MM-dd HH:mm") ?? "";

/**
 * The opener supplies the options; show adds onChange itself.
 */
interface Props extends TransactionOptions {
  /** Called after payment modes were corrected. */
  onChange: () => void;
}

/** The payments and refunds of a sheet, and who has taken care of them. */
export class ChargeInvoiceChargeActionDetailDialog extends BaseComponent<Props, State> {
  /**
   * Drawn at once from the opener's bill, without a request. Later changes of the props are not
   * followed.
   */
  override state: State = { sheet: this.props.detailData, isExpanded: false };
  private readonly request = new OneRequest();

  /** Answers whether pay modes were corrected. */
  static async show(options: TransactionOptions): Promise<boolean> {
    // Stays true once a correction has been saved, even if a later one in the same panel fails or
    // is cancelled.
    let hasChange = false;
    const onChange = () => {
      hasChange = true;
    };
    const dialog = <ChargeInvoiceChargeActionDetailDialog {...options} onChange={onChange} />;
    await showBottomPanel(dialog, { topMaskHeight: pxToDp(160) });
    return hasChange;
  }

  override componentDidMount(): void {
    super.componentDidMount();
    const { id = "" } = this.props.detailData;
    // Messages about other bills are dropped. switchMap gives up a load still running when the
    // next message comes, so an older reply can't overwrite a newer one. The catchError sits
    // inside it because an error reaching the outer stream would end the subscription; this way a
    // failed load just leaves the shown bill as it is.
    newsOf(onlineMessageManager.chargeMsgObserver.pipe(filter(({ chargeSheetId }) => chargeSheetId === id)))
      .pipe(switchMap(() => from(ChargeAgent.getChargeInvoiceDetail(id)).pipe(catchError(() => EMPTY))))
      .subscribe((sheet) => this.setState({ sheet }))
      .addToDisposableBag(this);
  }

  /**
   * Offers only the payments that pass canCorrect, the same test that makes the row tappable in
   * renderSummary. If the dialog gives no correction, nothing is sent.
   */
  private readonly modifyPayModes = async (): Promise<void> => {
    const { id: chargeId = "" } = this.props.detailData;
    const chargeTransactions = (this.state.sheet.chargeTransactions ?? []).filter(canCorrect);
    const correction = await ChargeDetailPaymentMethodDialog.show({ chargeTransactions });
    if (!correction) return;
    // Spreading turns a reply without content into an empty object. That is truthy, so the check
    // on rsp below stops only where run itself gives no result, and a saved correction still
    // counts as a change.
    const change = async () => ({ ...(await ChargeAgent.putChargePayMode({ chargeId, ...correction })) });
    try {
      const rsp = await this.request.run("正在保存", change);
      if (!rsp) return;
      // Reached only after the request has succeeded, so a failed correction never makes show
      // answer true.
      this.props.onChange();
      const { chargeTransactions, chargeActions, changePayModeRecords } = rsp;
      const changes = { chargeTransactions, chargeActions, changePayModeRecords };
      // The state may still hold the very object the opener passed in, so the changes go into a
      // copy. The chargeSheetSummary isn't taken from the reply and keeps its earlier figures
      // until a message brings a new bill.
      this.setState({ sheet: assignPresent({ ...this.state.sheet }, changes) });
      void Toast.show("修改成功", { success: true });
    } catch (error) {
      // When saving fails, the state hasn't been touched yet, so the panel goes on showing the
      // earlier payment modes.
      void Toast.show(`修改失败：${errorSummary(error)}`, { warning: true });
    }
  };

  override render(): ReactNode {
    // Actions come first and corrections after them, each in the order of its own list; the two
    // aren't merged by time. An action whose amount is 0 or absent is shown without a figure.
    const { chargeActions = [], changePayModeRecords = [] } = this.state.sheet;
    return (
      <View style={{ flex: 1, backgroundColor: Colors.white }}>
        {BottomSheetHelper.createTitleBar("收费记录", false, () => void KIVNavigator.pop())}
        <KivScrollView style={{ flex: 1 }} showsVerticalScrollIndicator={false}>
          <View style={{ paddingHorizontal: Sizes.listHorizontalMargin, paddingBottom: Sizes.dp16 }}>
            {this.renderSummary()}
            {this.renderTransactions()}
            <View style={{ ...KIVStyles.topLine, gap: Sizes.dp4, paddingTop: Sizes.dp12 }}>
              {chargeActions.map(({ id, created, createdByName = "", name = "", amount, comment }) => (
                <KivText key={id} style={TextStyles.t14NT3}>
                  {joinTexts(
                    [`${timeOf(created)} ${createdByName}${name}${amount ? money(amount) : ""}`, comment],
                    "，",
                  )}
                </KivText>
              ))}
              {changePayModeRecords.map(({ id, created, createdByName = "", updatePayModeInfo = "", remark }) => (
                <KivText key={id} style={TextStyles.t14NT3}>
                  {joinTexts([`${timeOf(created)} ${createdByName}将${updatePayModeInfo}`, remark], "，")}
                </KivText>
              ))}
            </View>
          </View>
        </KivScrollView>
        <SafeAreaBottomView bottomSafeAreaColor={Colors.white} />
      </View>
    );
  }

  /**
   * The received amount is shown even if it is 0, while the rows for refunds and debts disappear
   * at 0. Employees who may not see the correction get the text modifyPayModeTypeStr instead, if
   * there is one.
   */
  private renderSummary(): ReactNode {
    const { isCanSeeModifyPayMode, modifyPayModeTypeStr } = this.props;
    const { chargeSheetSummary, chargeTransactions: payments = [] } = this.state.sheet;
    // receivedFee includes what is still owed, so the debt is taken off for display: with a
    // receivedFee of 100 and an oweFee of 30, the first row stands for 70 and the debt row for 30.
    // A refund has its own row and isn't deducted from the first.
    const { receivedFee, refundedFee, oweFee } = chargeSheetSummary ?? {};
    // The set names each mode once, in the order of first use: payments by cash, card and cash
    // give two names. An empty display name falls back to payModeName.
    const modes = new Set(payments.map(({ payModeDisplayName, payModeName }) => payModeDisplayName || payModeName));
    const canModify = isCanSeeModifyPayMode && payments.some(canCorrect);
    return (
      <>
        <InfoItem title="实收" content={money(subtract(receivedFee, oweFee))} />
        {!!refundedFee && <InfoItem title="已退" content={money(refundedFee)} color={Colors.R2} />}
        {!!oweFee && <InfoItem title="欠费" content={money(oweFee)} color={Colors.Y2} />}
        {modes.size > 0 && (
          <InfoItem
            title="收款方式"
            content={[...modes].join("、")}
            onClick={canModify ? () => void this.modifyPayModes() : undefined}
          />
        )}
        {!isCanSeeModifyPayMode && modifyPayModeTypeStr && (
          <KivText
            style={[TextStyles.t14NT3, { paddingBottom: Sizes.dp12 }]}
          >{`收款方式${modifyPayModeTypeStr}`}</KivText>
        )}
      </>
    );
  }

  /**
   * Collapsed at first. The rows come from the state, so an open list also follows messages and
   * corrections. Amounts below 0 are set apart by colour; 0 looks like a payment.
   */
  private renderTransactions(): ReactNode {
    const { sheet, isExpanded } = this.state;
    return (
      <>
        <KivView
          style={{
            ...KIVStyles.rowAlignCenter,
            ...KIVStyles.topLine,
            justifyContent: "flex-end",
            gap: Sizes.dp4,
            height: Sizes.dp44,
          }}
          onClick={() => this.setState({ isExpanded: !isExpanded })}
        >
          <KivText style={TextStyles.t14NT2}>交易明细</KivText>
          <IconFontView name={isExpanded ? "arrow-up-big" : "arrow-down-big"} size={Sizes.dp14} color={Colors.T3} />
        </KivView>
        {isExpanded &&
          sheet.chargeTransactions?.map(({ id, payModeDisplayName, payModeName, amount = 0, created }) => (
            <View key={id} style={{ ...KIVStyles.rowAlignCenter, minHeight: Sizes.dp44, gap: Sizes.dp12 }}>
              <KivText style={TextStyles.t16NT1}>{payModeDisplayName || payModeName}</KivText>
              <KivText style={[TextStyles.t14NT3, { flex: 1 }]}>{timeOf(created)}</KivText>
              <KivText style={amount < 0 ? TextStyles.t16NR2 : TextStyles.t16NT1}>{money(amount)}</KivText>
            </View>
          ))}
      </>
    );
  }
}

interface InfoItemProps {
  title: string;
  content: string;
  color?: string;
  /**
   * Also decides whether the row shows an arrow, so a row without a handler doesn't look tappable.
   */
  onClick?: (() => void) | undefined;
}

/**
 * The content takes up the remaining width and is aligned right, which keeps the arrow at the
 * edge.
 */
const InfoItem = ({ title, content, color = Colors.T1, onClick }: InfoItemProps): ReactNode => (
  <KivView style={{ ...KIVStyles.rowAlignCenter, minHeight: Sizes.dp48, gap: Sizes.dp12 }} onClick={onClick}>
    <KivText style={TextStyles.t16NT2}>{title}</KivText>
    <KivText style={[TextStyles.t16NT1.copyWith({ color }), { flex: 1, textAlign: "right" }]}>{content}</KivText>
    {onClick && <RightArrowView />}
  </KivView>
);
