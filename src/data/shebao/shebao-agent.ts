import type { DiagnosisInfo } from "@/data/medical-record/record-parts";
import { KIVApiNetwork } from "@/net/kiv-api-network";
import { ClinicShebaoConfig } from "./clinic-shebao-config";

/** Entries of the insurance's disease catalogue. */
export interface ShebaoDiseasesRsp {
  diagnosisInfos?: DiagnosisInfo[];
}

/** Requests to the medical insurance. */
export class ShebaoAgent {
  /** `_cache` has no effect, because the answer is cached by the user center and not here. */
  static getClinicShebaoConfig(_cache: boolean): Promise<ClinicShebaoConfig | undefined> {
    return KIVApiNetwork.get("shebao/clinic/config", { clazz: ClinicShebaoConfig });
  }

  static getDiseasesSearchList(keyword: string): Promise<ShebaoDiseasesRsp | undefined> {
    return KIVApiNetwork.get("shebao/diseases/search", { queryParameters: { keyword } });
  }

  /** Answers the entries with exactly these names; names missing in the catalogue have none. */
  static getDiseasesQueryList(diagnosisInfos: DiagnosisInfo[]): Promise<ShebaoDiseasesRsp | undefined> {
    return KIVApiNetwork.post("shebao/diseases/query", { body: { diagnosisInfos } });
  }
}
