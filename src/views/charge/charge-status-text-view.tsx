/*
 * Turns the payment state of a charge sheet into at most one small tag. Being closed wins over a
 * debt, and a debt wins over the status, whose text and colour come from a table.
 */
import type { ReactNode } from "react";
import { StatusTag } from "@/base-ui/views/status-mark";
import { ChargeStatus } from "@/charge/data/charge-codes";
import { Colors } from "@/theme/colors";

export interface ChargeStatusProps {
  chargeStatus?: ChargeStatus | undefined;
  isClosed?: boolean | undefined;
  /** Whether the patient has a debt on the sheet. */
  isOweList?: boolean | undefined;
}

/**
 * The Record type makes the compiler demand an entry for every status. The colours are functions,
 * so they are read at each render and not once when the module loads.
 */
const looks: Record<ChargeStatus, { text: string; color?: () => string }> = {
  [ChargeStatus.unCharged]: { text: "待收费", color: () => Colors.Y2 },
  [ChargeStatus.partCharged]: { text: "部分收费", color: () => Colors.Y2 },
  [ChargeStatus.charged]: { text: "已收费" },
  [ChargeStatus.partRefunded]: { text: "部分退费", color: () => Colors.R2 },
  [ChargeStatus.refunded]: { text: "已退费", color: () => Colors.R2 },
  [ChargeStatus.draft]: { text: "草稿", color: () => Colors.B2 },
};

/** The payment status of a charge sheet. */
export function ChargeStatusTextView({ chargeStatus, isClosed, isOweList }: ChargeStatusProps): ReactNode {
  if (isClosed) return <StatusTag text="已关闭" />;
  if (isOweList) return <StatusTag text="欠费" color={Colors.Y2} />;
  // Without a status there is nothing to look up, and no tag is drawn.
  const look = chargeStatus === undefined ? undefined : looks[chargeStatus];
  return look ? <StatusTag text={look.text} color={look.color?.()} /> : null;
}
