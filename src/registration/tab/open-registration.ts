import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { latePage } from "@/base-ui/pages/late-page";
import { urlDispatcher } from "@/url-dispatcher/url-dispatcher";
import { URLProtocols } from "@/url-dispatcher/url-protocols";
import type { ChosenPlace } from "../board/board-columns";
import { RegistrationTabType } from "../data/registration-codes";
import type { RegistrationDetail } from "../data/registration-records";
import { showRegistrationSummary } from "../summary/show-registration-summary";

const sheetOf = (type: RegistrationTabType): string =>
  type === RegistrationTabType.appointment ? URLProtocols.APPOINTMENT_DETAIL : URLProtocols.REGISTRATION_DETAIL;

export async function openRegistration(type: RegistrationTabType, detail: RegistrationDetail): Promise<void> {
  const { id, registrationFormItem: line } = detail;
  if (id) await showRegistrationSummary(type === RegistrationTabType.appointment, id, line?.doctorId);
}

/** `place`: what was chosen on the board */
export function createRegistration(type: RegistrationTabType, place?: ChosenPlace): void {
  if (!place) return void urlDispatcher.open(sheetOf(type));
  if (type === RegistrationTabType.appointment) {
    const load = () => import("../therapy/appointment-invoice-page");
    return void KIVNavigator.navigateToPage(latePage(load, "AppointmentInvoicePage", { place }));
  }
  const { doctorId, departmentId, ...time } = place;
  const load = () => import("../sheet/dentistry-invoice-page");
  const props = { doctorId, departmentId, place: time };
  void KIVNavigator.navigateToPage(latePage(load, "DentistryInvoicePage", props));
}
