/*
 * Opens the right summary dialog for an id. Both dialogs are imported dynamically, so loading this
 * module does not load them or their blocs.
 */
import { openLate } from "@/base-ui/toast/load-to-open";
import type { RegistrationFormItem } from "../data/registration-records";

/** Details that the list already has. */
export type KnownOfRegistration = Partial<Pick<RegistrationFormItem, "doctorId" | "oldReserveInfo" | "statusName">>;

/** Opens the summary of a registration or a therapy appointment. */
export async function showRegistrationSummary(
  isTherapy: boolean,
  id: string,
  { doctorId, oldReserveInfo, statusName }: KnownOfRegistration = {},
): Promise<void> {
  // The therapy dialog takes only the id and the status name; doctorId and oldReserveInfo are
  // dropped here.
  if (isTherapy) {
    return openLate(
      () => import("./appointment-invoice-summary-dialog"),
      ({ AppointmentInvoiceSummaryDialog }) => AppointmentInvoiceSummaryDialog.show({ id, statusName }),
    );
  }
  return openLate(
    () => import("./registration-invoice-summary-dialog"),
    ({ RegistrationInvoiceSummaryDialog }) =>
      RegistrationInvoiceSummaryDialog.show({ id, doctorId, oldReserveInfo, statusName }),
  );
}
