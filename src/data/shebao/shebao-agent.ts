import type { DiagnosisInfo } from "@/data/medical-record/record-parts";
import { KIVApiNetwork } from "@/net/kiv-api-network";
import { ClinicShebaoConfig } from "./clinic-shebao-config";

/** Entries of the insurance's disease catalogue. */
export interface ShebaoDiseasesRsp {
  diagnosisInfos?: DiagnosisInfo[];
}

/** The medical insurance. */
export class ShebaoAgent {
  /** This file keeps nothing, so there is nothing that `_cache` could allow: the user center keeps the answer. */
  static getClinicShebaoConfig(_cache: boolean): Promise<ClinicShebaoConfig | undefined> {
    return KIVApiNetwork.get("shebao/clinic/config", { clazz: ClinicShebaoConfig });
  }

  static getDiseasesSearchList(keyword: string): Promise<ShebaoDiseasesRsp | undefined> {
    return KIVApiNetwork.get("shebao/diseases/search", { queryParameters: { keyword } });
  }

  /** The entries with exactly these names; a name that the catalogue lacks has none. */
  static getDiseasesQueryList(diagnosisInfos: DiagnosisInfo[]): Promise<ShebaoDiseasesRsp | undefined> {
    return KIVApiNetwork.post("shebao/diseases/query", { body: { diagnosisInfos } });
  }
}
