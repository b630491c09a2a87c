/*
 * Three components draw the money side of a registration from the state of the bloc in the
 * context: a status tag, the fee with its discount, and the offers that lead to one. They hold no
 * state of their own. Edits go to the bloc as requests, and the new amounts come back through
 * `pay`.
 */
import { type ReactNode, useContext } from "react";
import { SheetCard } from "@/base-ui/panel/sheet-card";
import { ListSettingNumberItem } from "@/base-ui/settings/list-setting-number-item";
import { PrecisionLimitFormatter } from "@/base-ui/text-input/formatters";
import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import { StatusTag } from "@/base-ui/views/status-mark";
import { PromotionCardView } from "@/charge/promotion/promotion-card-view";
import { subtract } from "@/data/goods/quantities";
import { Colors } from "@/theme/colors";
import { Sizes } from "@/theme/sizes";
import { SheetRow } from "@/views/sheet-row";
import { PayStatusV2, RegistrationStatusV2 } from "../data/registration-codes";
import { RegistrationInvoicePageBloc } from "./registration-invoice-page-bloc";

/**
 * The Record type demands a name for each status, so a status added to the enum without one fails
 * to compile.
 */
const payStatusNames: Record<PayStatusV2, string> = {
  [PayStatusV2.notPaid]: "待收费",
  [PayStatusV2.partedPaid]: "部分收费",
  [PayStatusV2.paid]: "已收费",
  [PayStatusV2.partedRefunded]: "部分退费",
  [PayStatusV2.refunded]: "已退费",
};

/** The payment status of the fee. Nothing if an unpaid registration was cancelled. */
export function PayStatusTag(): ReactNode {
  const bloc: RegistrationInvoicePageBloc = useContext(RegistrationInvoicePageBloc.Context);
  const { pay, isCreate, line, owesRefund, isFeeOwed } = bloc.currentState;
  const payStatus = line.payStatusV2 ?? PayStatusV2.notPaid;
  // Depends on the order of the codes: notPaid and partedPaid are at or below the limit, and the
  // later ones count as settled.
  const isOpen = payStatus <= PayStatusV2.partedPaid;
  const isDropped = isOpen && (line.statusV2 ?? 0) >= RegistrationStatusV2.refunded;
  // A sheet for a new registration has no status to show yet, and a fee of 0 or a missing one
  // needs no payment.
  if (isCreate || !pay.fee || isDropped) return null;
  // Comes before the plain names, so a paid registration that owes a refund says "待退费" and not
  // "已收费".
  if (owesRefund) return <StatusTag text="待退费" color={Colors.Y2} />;
  // For an open payment the plain name already says that money is due. This tag is for a fee that
  // is owed although its status counts as settled.
  if (isFeeOwed && !isOpen) return <StatusTag text="欠费" color={Colors.Y2} />;
  return <StatusTag text={payStatusNames[payStatus]} color={isOpen ? Colors.Y2 : Colors.T2} />;
}

/** The card with the registration fee. */
export function RegistrationFeeCard(): ReactNode {
  const bloc: RegistrationInvoicePageBloc = useContext(RegistrationInvoicePageBloc.Context);
  const { pay, canEdit, disabledEditCharge, shouldRegisteredBargain, line } = bloc.currentState;
  // The receivable amount falls back to the fee, so the rows for discount and receivable stay
  // hidden until they differ. With 20 and 15 both rows appear; with 20 and nothing known, neither
  // does.
  const { fee = 0, receivable = fee } = pay;
  const payStatus = line.payStatusV2 ?? PayStatusV2.notPaid;
  // All three must hold for the input to appear. Otherwise the fee is plain text, and a tap opens
  // the payment details once something has been paid. An emptied input is sent as a fee of 0.
  const canChange = canEdit && !disabledEditCharge && shouldRegisteredBargain;
  return (
    <SheetCard title="费用" tools={<PayStatusTag />}>
      {canChange ? (
        <ListSettingNumberItem
          title="挂号费"
          value={fee}
          unit="元"
          formatter={PrecisionLimitFormatter(2)}
          style={{ paddingHorizontal: 0, minHeight: Sizes.dp44 }}
          onChanged={(value) => bloc.requestModifyRegistrationFee(value ?? 0)}
        />
      ) : (
        <SheetRow
          title="挂号费"
          content={KIVUtils.formatAmount(fee)}
          onClick={payStatus > PayStatusV2.notPaid ? () => bloc.requestShowFeeDetail() : undefined}
        />
      )}
      {receivable !== fee && (
        <>
          <SheetRow title="优惠" content={KIVUtils.formatAmount(subtract(receivable, fee))} />
          <SheetRow title="应收" content={KIVUtils.formatAmount(receivable)} />
        </>
      )}
    </SheetCard>
  );
}

/** The card with the discounts on the fee. After the visit they are on the visit's bill instead. */
export function RegistrationOffersCard(): ReactNode {
  const bloc: RegistrationInvoicePageBloc = useContext(RegistrationInvoicePageBloc.Context);
  const { detail, pay, canEdit, disabledEditCharge } = bloc.currentState;
  const { chargeSheet } = detail;
  // Exactly one form means that the bill is for the registration alone. A missing bill or missing
  // forms give undefined, which isn't 1 either, so the card below always gets a bill.
  if (!pay.fee || chargeSheet?.chargeForms?.length !== 1) return null;
  return (
    <PromotionCardView
      detailData={chargeSheet}
      canModify={canEdit && !disabledEditCharge}
      onPromotionSelectChanged={(choice) => bloc.requestUpdatePromotions(choice)}
      onPromotionMemberCardChanged={(member) => bloc.requestUpdateMemberCard(member)}
      onPatientCardPromotionChanged={(cards) => bloc.requestPatientCardPromotion(cards)}
    />
  );
}
