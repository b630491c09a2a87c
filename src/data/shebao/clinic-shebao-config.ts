import { JsonProperty } from "@/common-base-module/json-mapper";
import { RegionConst } from "./region-const";

/** The clinic's registration with its medical insurance. */
export class ShebaoConfigBasicInfo {
  hospitalCode?: string;
  hospitalName?: string;
  hospitalType?: number;
  /** its codes with the city's and the province's insurance */
  cityHospitalCode?: string;
  cityNationalCode?: string;
  provHospitalCode?: string;
  provNationalCode?: string;
  switchSpecialDisease?: number;
  /** 1: warns before a second settlement on the same day */
  isOpenSameDayMedicalSettleLimit?: number;
  /** 1: settlement certificates are uploaded */
  isOpenElecSetlCertUpload?: number;

  get openElecSetlCertUpload(): boolean {
    return this.isOpenElecSetlCertUpload === 1;
  }
}

export class ClinicShebaoConfig {
  region?: RegionConst;
  /** absent if no insurance is connected */
  @JsonProperty({ type: ShebaoConfigBasicInfo })
  basicInfo?: ShebaoConfigBasicInfo;
  /** Only loaded in Chengdu; 1: the clinic has settlement statements for the insurance. */
  _isEnableShebaoSettle?: number;

  get isChengdu(): boolean {
    return this.region === RegionConst.CHENG_DU;
  }

  get isBeijing(): boolean {
    return this.region === RegionConst.BEI_JING;
  }
}
