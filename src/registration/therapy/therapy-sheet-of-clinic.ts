/*
 * Asks the user center which kind of appointment page applies, then imports the module of that one
 * page and not the other.
 */
import type { ReactElement } from "react";
import { latePage } from "@/base-ui/pages/late-page";
import { userCenter } from "@/user-center/user-center";
import type { AppointmentSheetOptions } from "./therapy-appointment-invoice-page-bloc";

/** The page for a therapy appointment, which depends on how the clinic books. */
export function therapySheetPage({ id, place }: AppointmentSheetOptions, key?: string): ReactElement {
  // Both branches put the class under `Sheet`, the name handed to `latePage` below.
  const load = async () => ({
    Sheet: (await userCenter.askRegUpgrade())
      ? (await import("./dentistry-appointment-invoice-page")).DentistryAppointmentInvoicePage
      : (await import("./appointment-invoice-page")).AppointmentInvoicePage,
  });
  return latePage(load, "Sheet", { id, place, registrationFormItem: place }, key);
}
