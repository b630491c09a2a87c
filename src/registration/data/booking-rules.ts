import { AppointmentSettingsAgent } from "@/data/settings/appointment-settings-agent";
import type { BookingRules } from "@/data/settings/dentistry-config";
import { userCenter } from "@/user-center/user-center";
import { RegistrationAgent } from "./registration-agent";
import type { RegistrationType } from "./registration-codes";

/**
 * Loads the settings for booking doctors. Clinics with the upgraded registration have them in another request than
 * clinics with order numbers.
 */
export async function loadBookingRules(registrationType?: RegistrationType): Promise<BookingRules | undefined> {
  return (await userCenter.askRegUpgrade())
    ? AppointmentSettingsAgent.queryDentistryRegistrationConfig(registrationType)
    : RegistrationAgent.getClinicRegistrationAppointmentConfig(true);
}
