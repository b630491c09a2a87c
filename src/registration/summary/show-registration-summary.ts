/** The short form of a registration or a therapy appointment. Its code loads when it is first asked for. */
export async function showRegistrationSummary(isTherapy: boolean, id: string, doctorId?: string): Promise<void> {
  if (isTherapy) {
    const { AppointmentInvoiceSummaryDialog } = await import("./appointment-invoice-summary-dialog");
    return AppointmentInvoiceSummaryDialog.show({ id });
  }
  const { RegistrationInvoiceSummaryDialog } = await import("./registration-invoice-summary-dialog");
  return RegistrationInvoiceSummaryDialog.show({ id, doctorId });
}
