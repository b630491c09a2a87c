import { JsonProperty } from "@/common-base-module/json-mapper";
import { RegionConst } from "./region-const";

export { RegionConst } from "./region-const";

/** How the clinic is registered with its insurance. */
export class ShebaoConfigBasicInfo {
  hospitalCode?: string;
  hospitalName?: string;
  hospitalType?: number;
  /** its codes with the city's insurance and with the province's */
  cityHospitalCode?: string;
  cityNationalCode?: string;
  provHospitalCode?: string;
  provNationalCode?: string;
  switchSpecialDisease?: number;
  /** 1: a second settlement on one day is warned of */
  isOpenSameDayMedicalSettleLimit?: number;
  /** 1: settlement certificates are uploaded */
  isOpenElecSetlCertUpload?: number;

  get openElecSetlCertUpload(): boolean {
    return this.isOpenElecSetlCertUpload === 1;
  }
}

export class ClinicShebaoConfig {
  region?: RegionConst;
  /** nothing where no insurance is connected */
  @JsonProperty({ type: ShebaoConfigBasicInfo })
  basicInfo?: ShebaoConfigBasicInfo;
  /** Asked for in Chengdu only: 1 when insurance statements are settled here. */
  _isEnableShebaoSettle?: number;

  get isChengdu(): boolean {
    return this.region === RegionConst.CHENG_DU;
  }

  get isBeijing(): boolean {
    return this.region === RegionConst.BEI_JING;
  }
}
