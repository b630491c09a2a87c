/*
 * Turns a sheet's status into a coloured tag: the code decides the colour and the service's name
 * is the text. Without a name nothing is drawn, whatever the code is.
 */
import type { ReactNode } from "react";
import { StatusTag } from "@/base-ui/views/status-mark";
import { Colors } from "@/theme/colors";
import { DispensingStatus } from "../data/pharmacy-codes";

export function dispensingStatusColor(status: DispensingStatus | undefined): string | undefined {
  if (status === DispensingStatus.waiting) return Colors.Y2;
  // Undefined, as for a dispensed sheet, leaves the colour to `StatusTag`.
  return status === DispensingStatus.unDispensed || status === DispensingStatus.canceled ? Colors.R2 : undefined;
}

/** The status of a sheet, named as the service does. */
export const DispensingStatusView = ({
  status,
  statusName,
}: {
  status: DispensingStatus | undefined;
  statusName: string | undefined;
}): ReactNode => (statusName ? <StatusTag text={statusName} color={dispensingStatusColor(status)} /> : null);
