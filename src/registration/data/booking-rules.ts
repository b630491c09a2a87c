import { userCenter } from "@/user-center/user-center";
import { AppointmentSettingsAgent } from "./appointment-settings-agent";
import type { BookingRules } from "./dentistry-config";
import { RegistrationAgent } from "./registration-agent";
import type { RegistrationType } from "./registration-codes";

/** How the clinic's doctors are booked. The upgraded registration has its settings from one call, order numbers from another. */
export async function loadBookingRules(registrationType?: RegistrationType): Promise<BookingRules | undefined> {
  return (await userCenter.askRegUpgrade())
    ? AppointmentSettingsAgent.queryDentistryRegistrationConfig(registrationType)
    : RegistrationAgent.getClinicRegistrationAppointmentConfig(true);
}
