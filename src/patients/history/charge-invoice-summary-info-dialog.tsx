/*
 * Shows the state, sums and items of one bill as rows of text. `show` starts the request and hands
 * its promise to `showSummary`, together with a function that turns the loaded bill into the
 * component. The component uses no hooks, and has to stay that way as long as the test calls it as
 * a plain function.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import { pxToDp } from "@/base-ui/utils/ui-utils";
import { DividerLine } from "@/base-ui/views/dividers";
import { KivText } from "@/base-ui/views/kiv-text";
import { ChargeAgent } from "@/charge/data/charge-agent";
import type { ChargeInvoiceDetailData } from "@/charge/data/charge-records";
import { TimeUtils } from "@/common-base-module/time-utils";
import { subtract } from "@/data/goods/quantities";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { showSummary } from "./show-summary";
import { SummaryRow, SummaryTitle } from "./summary-parts";

/** A bill, to be read only. */
export function ChargeInvoiceSummaryInfoDialog({ chargeData }: { chargeData: ChargeInvoiceDetailData }): ReactNode {
  // For the status, `isClosed` wins over `isFromOweList`, and `statusName` is used only if neither
  // is set.
  const { created, doctorName, statusName, isClosed, isFromOweList, chargeSheetSummary, chargeForms = [] } = chargeData;
  // `receivedFee` includes what is owed, so the row 已收 shows the difference: 58 with a debt of 38
  // gives 20. That row is there even for 0, while discount, debt, refund and outstanding money are
  // left out when 0 or missing. A closed bill shows nothing outstanding, whatever `needPayFee`
  // holds. A refund is shown without its sign.
  const { discountFee, receivedFee, refundedFee, needPayFee, oweFee } = chargeSheetSummary ?? {};
  // Forms without items are dropped before drawing, so they leave no empty block, and the
  // comparison with the last index, which omits the bottom line, meets the last form that is
  // really drawn.
  const forms = chargeForms.filter(({ chargeFormItems }) => chargeFormItems?.length);
  // Runs on across the forms: two forms with 2 and 3 items are numbered 1 to 5. It has to start
  // anew in each render, or a second one would begin at 6.
  let number = 0;
  return (
    <View style={{ gap: Sizes.dp8 }}>
      <SummaryRow title="开单时间">{TimeUtils.formatDate(created, "yyyy-MM-dd HH:mm")}</SummaryRow>
      {!!doctorName && <SummaryRow title="医生">{doctorName}</SummaryRow>}
      <SummaryRow title="状态">{isClosed ? "已关闭" : isFromOweList ? "欠费" : statusName}</SummaryRow>
      {!!discountFee && <SummaryRow title="优惠">{KIVUtils.formatAmount(discountFee)}</SummaryRow>}
      <SummaryRow title="已收">{KIVUtils.formatAmount(subtract(receivedFee, oweFee))}</SummaryRow>
      {!!oweFee && <SummaryRow title="欠费">{KIVUtils.formatAmount(oweFee)}</SummaryRow>}
      {!!refundedFee && <SummaryRow title="已退">{KIVUtils.formatAmount(Math.abs(refundedFee))}</SummaryRow>}
      {!!needPayFee && !isClosed && <SummaryRow title="待收">{KIVUtils.formatAmount(needPayFee)}</SummaryRow>}
      <DividerLine />
      <SummaryTitle title="收费项" />
      {forms.map((form, index) => (
        <View
          key={form.compareKey()}
          style={{
            gap: Sizes.dp8,
            ...(index < forms.length - 1 && { ...KIVStyles.bottomLine, paddingBottom: Sizes.dp8 }),
          }}
        >
          {form.chargeFormItems?.map((item) => (
            <View key={item.compareKey()} style={{ flexDirection: "row", gap: Sizes.dp8 }}>
              <KivText style={[TextStyles.t14NT2, { flex: 1 }]} numberOfLines={1}>
                {`${++number}、${item.displayName}`}
              </KivText>
              <KivText style={[TextStyles.t14NT2, { minWidth: Sizes.dp48 }]}>
                {`${item.unitCount ?? ""}${item.displayUnit}`}
              </KivText>
              <KivText style={[TextStyles.t14NT2, { minWidth: pxToDp(60), textAlign: "right" }]}>
                {KIVUtils.formatAmount(item.totalPrice)}
              </KivText>
            </View>
          ))}
        </View>
      ))}
    </View>
  );
}

ChargeInvoiceSummaryInfoDialog.show = (chargeSheetId: string): Promise<void> =>
  showSummary(ChargeAgent.getChargeInvoiceDetail(chargeSheetId), (chargeData) => (
    <ChargeInvoiceSummaryInfoDialog chargeData={chargeData} />
  ));
