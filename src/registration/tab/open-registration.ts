import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { latePage } from "@/base-ui/pages/late-page";
import { urlDispatcher } from "@/url-dispatcher/url-dispatcher";
import { URLProtocols } from "@/url-dispatcher/url-protocols";
import type { ChosenPlace } from "../board/board-columns";
import { RegistrationTabType } from "../data/registration-codes";
import type { RegistrationDetail } from "../data/registration-records";

const sheetOf = (type: RegistrationTabType): string =>
  type === RegistrationTabType.appointment ? URLProtocols.APPOINTMENT_DETAIL : URLProtocols.REGISTRATION_DETAIL;

export async function openRegistration(type: RegistrationTabType, detail: RegistrationDetail): Promise<void> {
  const { id, registrationFormItem: line } = detail;
  if (!id) return;
  if (type === RegistrationTabType.appointment) return void urlDispatcher.open(`${sheetOf(type)}?id=${id}`);
  const { RegistrationInvoiceSummaryDialog } = await import("../summary/registration-invoice-summary-dialog");
  await RegistrationInvoiceSummaryDialog.show({ id, doctorId: line?.doctorId });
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
