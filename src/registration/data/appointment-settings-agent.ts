import { keptForClinic } from "@/base-business/clinic-cache";
import { KIVApiNetwork } from "@/net/kiv-api-network";
import { DentistryConfig } from "./dentistry-config";
import { RegistrationType } from "./registration-codes";

/** The user center loads the settings after each sign-in, so this file stays without the large records. */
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
