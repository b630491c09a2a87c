import { keptForClinic } from "@/base-business/clinic-cache";
import { KIVApiNetwork } from "@/net/kiv-api-network";
import { DentistryConfig, RegistrationType } from "./dentistry-config";

export class DentistryAgent {
  static queryDentistryRegistrationConfig(
    registrationType = RegistrationType.outpatientRegistration,
    cache = true,
  ): Promise<DentistryConfig | undefined> {
    return keptForClinic(`registrationConfig/${registrationType}`, cache, () =>
      KIVApiNetwork.get("registrations/config", { queryParameters: { registrationType }, clazz: DentistryConfig }),
    );
  }
}
