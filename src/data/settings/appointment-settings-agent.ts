import { keptForClinic } from "@/base-business/clinic-cache";
import { KIVApiNetwork } from "@/net/kiv-api-network";
import { RegistrationType } from "./booking-codes";
import { DentistryConfig } from "./dentistry-config";

/**
 * Loads the settings for appointments. The user center does so after each sign-in, so this file must not import the
 * large records.
 */
export class AppointmentSettingsAgent {
  static queryDentistryRegistrationConfig(
    registrationType = RegistrationType.outpatientRegistration,
    cache = true,
  ): Promise<DentistryConfig | undefined> {
    return keptForClinic(`registrationConfig/${registrationType}`, cache, () =>
      KIVApiNetwork.get("registrations/config", { queryParameters: { registrationType }, clazz: DentistryConfig }),
    );
  }
}
