/*
 * Decides which page or sheet opens when a registration is tapped or a new one is wanted, for the
 * list and the board alike. The tab, the clinic's upgrade and the place chosen on the board settle
 * the way, and nothing is remembered between calls.
 */
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { latePage } from "@/base-ui/pages/late-page";
import { urlDispatcher } from "@/url-dispatcher/url-dispatcher";
import { URLProtocols } from "@/url-dispatcher/url-protocols";
import { userCenter } from "@/user-center/user-center";
import type { ChosenPlace } from "../board/board-columns";
import { RegistrationTabType } from "../data/registration-codes";
import type { RegistrationDetail } from "../data/registration-records";
import { showRegistrationSummary } from "../summary/show-registration-summary";
import { therapySheetPage } from "../therapy/therapy-sheet-of-clinic";

const sheetOf = (type: RegistrationTabType): string =>
  type === RegistrationTabType.appointment ? URLProtocols.APPOINTMENT_DETAIL : URLProtocols.REGISTRATION_DETAIL;

export async function openRegistration(type: RegistrationTabType, detail: RegistrationDetail): Promise<void> {
  const { id, registrationFormItem: line } = detail;
  // Both ways below look the registration up by its id, so a tap on a record without one does
  // nothing.
  if (!id) return;
  const isTherapy = type === RegistrationTabType.appointment;
  // an appointment by order numbers can't be changed, and its page is as short as a summary
  if (isTherapy && !(await userCenter.askRegUpgrade())) await KIVNavigator.navigateToPage(therapySheetPage({ id }));
  else await showRegistrationSummary(isTherapy, id, line);
}

/** `place`: what was chosen on the board */
export function createRegistration(type: RegistrationTabType, place?: ChosenPlace): void {
  // Without a place there is nothing to fill in beforehand, so the URL of the tab's form is
  // enough.
  if (!place) return void urlDispatcher.open(sheetOf(type));
  if (type === RegistrationTabType.appointment) return void KIVNavigator.navigateToPage(therapySheetPage({ place }));
  // The form takes the doctor and the department as props of their own; what remains of the place
  // is passed as `place`.
  const { doctorId, departmentId, ...time } = place;
  // Imported on demand, so the form's code isn't loaded along with the list.
  const load = () => import("../sheet/dentistry-invoice-page");
  const props = { doctorId, departmentId, place: time };
  void KIVNavigator.navigateToPage(latePage(load, "DentistryInvoicePage", props));
}
