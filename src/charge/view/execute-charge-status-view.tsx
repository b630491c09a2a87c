/*
 * Turns a payment status into a tag, where refunds, returns and part payments show by themselves
 * but the ordinary states only on request.
 */
import type { ReactNode } from "react";
import { StatusTag } from "@/base-ui/views/status-mark";
import { Colors } from "@/theme/colors";
import { ChargeFormItemStatus } from "../data/charge-codes";

const { unCharged, charged, refunded, chargeBack, partRefund, partCharged } = ChargeFormItemStatus;

interface ExecuteChargeStatusProps {
  chargeStatus?: ChargeFormItemStatus | undefined;
  /** Whether to show the ordinary states too: paid and unpaid. */
  showChargedStatus?: boolean | undefined;
}

/** The payment status of a line, or of a card with lines. */
export function ExecuteChargeStatusView({ chargeStatus, showChargedStatus }: ExecuteChargeStatusProps): ReactNode {
  switch (chargeStatus) {
    case refunded:
      return <StatusTag text="已退费" color={Colors.R2} />;
    case chargeBack:
      return <StatusTag text="已退单" />;
    case partRefund:
      return <StatusTag text="部分退费" color={Colors.R2} />;
    case partCharged:
      return <StatusTag text="部分收费" color={Colors.Y2} />;
    // An omitted `showChargedStatus` counts as false, so paid and unpaid lines then carry no tag.
    case charged:
      return showChargedStatus ? <StatusTag text="已收费" /> : null;
    case unCharged:
      return showChargedStatus ? <StatusTag text="待收费" color={Colors.Y2} /> : null;
    // A missing status or a code without a case draws nothing, so a new status stays invisible
    // until it gets a case here.
    default:
      return null;
  }
}
