import type { RegistrationFormItem } from "../data/registration-records";

/** What the list from which it is opened knows of it already. */
export type KnownOfRegistration = Partial<Pick<RegistrationFormItem, "doctorId" | "oldReserveInfo" | "statusName">>;

/** The short form of a registration or a therapy appointment. Its code loads when it is first asked for. */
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
