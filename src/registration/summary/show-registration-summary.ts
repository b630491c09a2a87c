import type { RegistrationFormItem } from "../data/registration-records";

/** Details that the list already has. */
export type KnownOfRegistration = Partial<Pick<RegistrationFormItem, "doctorId" | "oldReserveInfo" | "statusName">>;

/** Opens the summary of a registration or a therapy appointment. */
export async function showRegistrationSummary(
  isTherapy: boolean,
  id: string,
  { doctorId, oldReserveInfo, statusName }: KnownOfRegistration = {},
): Promise<void> {
  if (isTherapy) {
    const { AppointmentInvoiceSummaryDialog } = await import("./appointment-invoice-summary-dialog");
    return AppointmentInvoiceSummaryDialog.show({ id, statusName });
  }
  const { RegistrationInvoiceSummaryDialog } = await import("./registration-invoice-summary-dialog");
  return RegistrationInvoiceSummaryDialog.show({ id, doctorId, oldReserveInfo, statusName });
}
