import { KIVApiNetwork } from "@/net/kiv-api-network";
import { ClinicShebaoConfig } from "./clinic-shebao-config";

/** The medical insurance. */
export class ShebaoAgent {
  /** This file keeps nothing, so there is nothing that `_cache` could allow: the user center keeps the answer. */
  static getClinicShebaoConfig(_cache: boolean): Promise<ClinicShebaoConfig | undefined> {
    return KIVApiNetwork.get("shebao/clinic/config", { clazz: ClinicShebaoConfig });
  }
}
