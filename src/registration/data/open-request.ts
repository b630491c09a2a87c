import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { latePage } from "@/base-ui/pages/late-page";
import type { Patient } from "@/data/patient/patient";
import { urlDispatcher } from "@/url-dispatcher/url-dispatcher";
import { URLProtocols } from "@/url-dispatcher/url-protocols";
import type { RegistrationsPatientApplyAuditItem } from "./appointment-requests";
import { RegistrationPageSourceType, RegistrationType } from "./registration-codes";

/** A patient's request. Chats know its kind as a number. */
interface AskedFor extends Pick<RegistrationsPatientApplyAuditItem, "registrationSheetId"> {
  registrationType?: number | undefined;
}

/** Opens the sheet on which a patient's request is agreed to: the doctors' or the therapists'. */
export async function openRequest({ registrationSheetId: id, registrationType }: AskedFor, patient?: Patient) {
  const isTherapy = registrationType === RegistrationType.therapyAppointment;
  const address = isTherapy ? URLProtocols.APPOINTMENT_DETAIL : URLProtocols.REGISTRATION_DETAIL;
  // a banner may have led to the chat while the sheet was being written
  if (id && (await urlDispatcher.isShown(`${address}?id=${id}`))) return;
  const load = async () => ({
    Sheet: isTherapy
      ? (await import("../therapy/dentistry-appointment-invoice-page")).DentistryAppointmentInvoicePage
      : (await import("../sheet/dentistry-invoice-page")).DentistryInvoicePage,
  });
  const options = { id, patient, source: RegistrationPageSourceType.patientChat };
  await KIVNavigator.navigateToPage(latePage(load, "Sheet", options));
}
