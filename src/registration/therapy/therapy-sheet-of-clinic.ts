import type { ReactElement } from "react";
import { latePage } from "@/base-ui/pages/late-page";
import { userCenter } from "@/user-center/user-center";
import type { AppointmentSheetOptions } from "./therapy-appointment-invoice-page-bloc";

/** The sheet of a therapy appointment as this clinic books them. */
export function therapySheetPage({ id, place }: AppointmentSheetOptions, key?: string): ReactElement {
  if (!userCenter.isAllowedRegUpgrade)
    return latePage(() => import("./appointment-invoice-page"), "AppointmentInvoicePage", { id, place }, key);
  const load = () => import("./dentistry-appointment-invoice-page");
  return latePage(load, "DentistryAppointmentInvoicePage", { id, registrationFormItem: place }, key);
}
